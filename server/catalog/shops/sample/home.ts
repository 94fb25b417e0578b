import type { SampleShop } from './sample-shop'

export const homeShops: SampleShop[] = [
  {
    id: 31, name: '亮堂家政', sign: '亮堂', category: 31, front: 'broom-0', districtCode: '421202', address: '咸宁市咸安区永安大道166号',
    place: [29.8583, 114.3181], phone: '0715-5550131', hours: '08:00-19:00', openedDaysAgo: 1480, averageSpend: 16000,
    tags: ['自带工具', '不满意返工', '人员实名'],
    intro: '自带工具上门，不满意当天返工。二十多位阿姨，都是本地人，服务前会发来姓名和照片。按小时或按面积算，下单前就知道总价。',
    notes: ['清洁用品由我们带', '贵重物品请自行收好', '当天不满意免费返工'],
    menu: {
      日常保洁: [
        ['两小时日常保洁', 9800, 'service-broom-0', 620, '客厅、厨房、卫生间轮流来', { tags: ['热卖'], duration: 120 }],
        ['四小时深度保洁', 19800, 'service-broom-3', 280, '含油烟机表面和卫生间除垢', { listPrice: 23800, duration: 240 }],
      ],
      专项: [
        ['擦玻璃（每扇）', 1500, 'service-window-2', 540, '里外两面，含窗槽', { duration: 15 }],
        ['洗衣机拆洗', 12800, 'service-washer-4', 190, '滚筒波轮都能拆', { duration: 90 }],
        ['沙发清洗（三人位）', 15800, 'item-sofa-5', 80, '布艺真皮分开处理，四小时干', { duration: 120 }],
      ],
    },
  },
  {
    id: 32, name: '修安家电维修', sign: '修安', category: 31, front: 'wrench-7', districtCode: '421202', address: '咸宁市咸安区交通路48号',
    place: [29.8597, 114.3212], phone: '0715-5550132', hours: '08:00-21:00', openedDaysAgo: 2600, averageSpend: 12000,
    tags: ['先报价后修', '保修90天', '旧件还你'],
    intro: '先检查报价，同意了再修。两代人修家电。先上门检查，报了价您点头才动手，换下来的旧件留给您看。',
    notes: ['上门检查费30元，修了就免', '同一故障保修90天', '配件按清单收费'],
    menu: {
      空调: [
        ['空调清洗（挂机）', 8800, 'service-aircon-1', 430, '拆外壳、洗翅片、消毒', { tags: ['夏天提前约'], duration: 60 }],
        ['空调加氟', 15000, 'service-aircon-6', 160, '先测压力，不缺不加', { duration: 60 }],
      ],
      其他家电: [
        ['洗衣机维修', 6000, 'service-washer-3', 210, '不转、漏水、异响', { duration: 90 }],
        ['油烟机清洗', 12800, 'service-wrench-4', 260, '拆叶轮，泡洗去油', { listPrice: 15800, duration: 120 }],
        ['风扇和小家电维修', 3000, 'item-fan-4', 90, '可以送到店里，更便宜', { duration: 40 }],
      ],
    },
  },
  {
    id: 33, name: '稳当搬家', sign: '稳当', category: 31, front: 'truck-2', districtCode: '421202', address: '咸宁市咸安区贺胜路89号',
    place: [29.8641, 114.3194], phone: '0715-5550133', hours: '06:00-22:00', openedDaysAgo: 1100, averageSpend: 42000,
    tags: ['一口价', '损坏照赔', '可当天约'],
    intro: '一口价搬家，到了不加钱。三辆厢货，六个师傅。下单时说清楼层和大件，报的就是最后价。打包箱免费借七天。',
    notes: ['价格含10公里', '无电梯每层加20元', '贵重易碎品请提前说明'],
    menu: {
      搬家: [
        ['小件搬运（面包车）', 16800, 'service-truck-2', 220, '一个师傅，适合单间', { duration: 90 }],
        ['居民搬家（厢货）', 39800, 'service-truck-5', 130, '两个师傅，含家具拆装', { listPrice: 46800, tags: ['一口价'], duration: 240 }],
        ['大件搬上楼', 8000, 'item-sofa-2', 140, '沙发、冰箱、洗衣机', { duration: 40 }],
      ],
      打包: [
        ['全屋打包', 30000, 'service-truck-0', 40, '两位阿姨来装箱，箱子写清楚放哪间', { duration: 180 }],
      ],
    },
  },
  {
    id: 34, name: '锁事开锁换锁', sign: '锁事', category: 31, front: 'key-0', districtCode: '421202', address: '咸宁市咸安区双鹤路22号',
    place: [29.8475, 114.3181], phone: '0715-5550134', hours: '00:00-23:59', openedDaysAgo: 1850, averageSpend: 12000,
    tags: ['24小时', '公安备案', '30分钟到'],
    intro: '半夜也来，开锁前先看证件。在派出所备过案。开锁前要看身份证和住址证明，请理解。城区一般三十分钟到。',
    notes: ['开锁需出示身份证和住址证明', '夜里十点后加收30元'],
    menu: {
      开锁换锁: [
        ['上门开锁', 8000, 'service-key-0', 320, '大多不伤锁，开不了不收钱', { tags: ['24小时'], duration: 30 }],
        ['更换锁芯', 16800, 'service-key-3', 150, '含C级锁芯一个', { duration: 40 }],
        ['安装指纹锁', 12000, 'service-key-5', 85, '自备锁，只收安装费', { duration: 60 }],
        ['配钥匙', 1000, 'service-key-6', 410, '送到店里五分钟', { duration: 10 }],
      ],
    },
  },
  {
    id: 35, name: '月牙月嫂育婴', sign: '月牙', category: 24, front: 'crib-6', districtCode: '421202', address: '咸宁市咸安区咸宁大道121号',
    place: [29.8429, 114.3201], phone: '0715-5550135', hours: '08:30-18:30', openedDaysAgo: 920, averageSpend: 88000,
    tags: ['可面试', '体检齐全', '不合适就换'],
    intro: '先见面再签约的月嫂和育婴师。每位阿姨的体检、证书和上一家的评价都能看。先见面聊，三天内不合适免费换人。',
    notes: ['三天内不合适免费换人', '合同写明工作内容和休息时间'],
    menu: {
      月子: [
        ['26天住家月嫂', 880000, 'service-crib-6', 12, '照顾妈妈和宝宝，做月子餐', { tags: ['需面试'], duration: 1440 }],
        ['通乳上门', 29800, 'service-facial-7', 65, '先评估再动手，力道轻', { duration: 60 }],
      ],
      育婴: [
        ['白班育婴（每天）', 26000, 'service-crib-4', 140, '早八点到晚六点', { duration: 600 }],
        ['新生儿洗澡抚触', 12800, 'service-crib-1', 110, '教会为止', { listPrice: 15800, duration: 60 }],
      ],
    },
  },
  {
    id: 36, name: '畅流管道疏通', sign: '畅流', category: 31, front: 'tap-1', districtCode: '421281', address: '赤壁市金鸡山路70号',
    place: [29.7281, 113.8923], phone: '0715-5550136', hours: '07:00-23:00', openedDaysAgo: 670, averageSpend: 10000,
    tags: ['不通不收费', '40分钟到'],
    intro: '不通不收钱的管道师傅。师傅姓汪，一辆面包车、三台机器。下水道、马桶、地漏都能通，也换水龙头、修漏水。',
    notes: ['不通不收费', '一个月内再堵免费来'],
    menu: {
      疏通: [
        ['马桶疏通', 8000, 'service-tap-1', 210, '机器疏通，不拆马桶', { duration: 40 }],
        ['厨房下水道疏通', 10000, 'service-tap-6', 190, '油垢用高压水冲', { duration: 60 }],
      ],
      维修: [
        ['更换水龙头', 5000, 'service-tap-3', 120, '自备龙头，只收工费', { duration: 30 }],
        ['墙面补漆', 18000, 'service-paint-0', 45, '漏水后的墙皮修补，两平米起', { duration: 180 }],
      ],
    },
  },
]
