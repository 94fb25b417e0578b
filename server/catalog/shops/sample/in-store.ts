import type { SampleShop } from './sample-shop'

export const inStoreShops: SampleShop[] = [
  {
    id: 23, name: '拾剪造型', sign: '拾剪', category: 22, industry: 'beauty', front: 'scissors-1', districtCode: '421202', address: '咸宁市咸安区怀德路35号',
    place: [29.8548, 114.3259], phone: '0715-5550123', hours: '10:00-21:00', openedDaysAgo: 1010, averageSpend: 6800,
    tags: ['不推销办卡', '可约发型师', '免费修刘海'],
    intro: '剪头发就只剪头发，不推销。四位发型师，约谁就是谁。价格写在墙上，剪完觉得不对七天内免费修。',
    notes: ['请提前十分钟到店', '七天内免费修剪一次', '染烫前会先做皮肤测试'],
    menu: {
      剪发: [
        ['洗剪吹', 4800, 'service-scissors-1', 620, '先聊脸型再动剪刀', { tags: ['热卖'], duration: 45 }],
        ['儿童剪发', 3000, 'service-scissors-4', 180, '有动画片看，坐不住也没关系', { duration: 30 }],
      ],
      染烫: [
        ['纹理烫', 26800, 'service-hairdryer-2', 90, '早上不用打理，抓两下就好', { listPrice: 36800, duration: 150, giftCouponId: 13 }],
        ['植物染发', 29800, 'service-hairdryer-5', 75, '遮白发，味道淡', { duration: 120 }],
        ['头皮护理', 12800, 'service-facial-3', 110, '清洁加按摩，做完轻松', { duration: 60 }],
      ],
    },
    technicians: [['阿川', 4, '十二年经验，擅长男士短发'], ['小满', 7, '擅长层次和染色'], ['Leo', 12, '烫发细致，话不多'], ['青青', 13, '孩子们都爱找她']],
  },
  {
    id: 24, name: '十指小屋美甲', sign: '十指', category: 22, industry: 'beauty', front: 'nails-2', districtCode: '421202', address: '咸宁市咸安区银泉大道92号二楼',
    place: [29.8492, 114.3238], phone: '0715-5550124', hours: '11:00-22:00', openedDaysAgo: 390, averageSpend: 11800,
    tags: ['一客一消毒', '可带图', '有单人间'],
    intro: '带图来做，工具一客一换。三个座位加一个单人间，工具每位客人换一套。不收建构费、卸甲费，报价就是最后价。',
    notes: ['本店做的免费卸甲', '七天内掉钻免费补'],
    menu: {
      手部: [
        ['纯色美甲', 8800, 'service-nails-2', 310, '上百色可选，含修形和护理', { duration: 60 }],
        ['手绘款美甲', 16800, 'service-nails-7', 170, '可以带图，先画小样', { listPrice: 19800, tags: ['人气'], duration: 110, giftCouponId: 14 }],
        ['手部去角质护理', 6800, 'service-facial-0', 80, '冬天手干的时候做', { duration: 40 }],
      ],
      足部: [
        ['足部纯色', 9800, 'service-nails-5', 120, '含去死皮', { duration: 70 }],
      ],
    },
    technicians: [['桃子', 8, '手绘花卉拿手'], ['阿宁', 19, '延长甲做得牢']],
  },
  {
    id: 25, name: '松竹推拿', sign: '松竹', category: 25, industry: 'massage', front: 'massage-3', districtCode: '421202', address: '咸宁市咸安区温泉路61号',
    place: [29.8412, 114.3249], phone: '0715-5550125', hours: '11:00-23:30', openedDaysAgo: 1720, averageSpend: 13800,
    tags: ['先问诊后上手', '一人一巾', '有热敷'],
    intro: '肩颈不舒服，先坐下来说说。师傅都有保健按摩师证，证挂在墙上。先问哪里不舒服，再决定按哪里、用几分力。',
    notes: ['饭后一小时内不宜推拿', '孕期、骨折、术后请勿预约', '迟到超过二十分钟会相应缩短'],
    menu: {
      推拿: [
        ['肩颈舒缓', 9800, 'service-massage-3', 540, '伏案久坐的人最需要', { tags: ['热卖'], duration: 45 }],
        ['全身推拿', 16800, 'service-massage-0', 380, '从头到脚，含热敷', { listPrice: 19800, duration: 80, giftCouponId: 15 }],
        ['热石理疗', 19800, 'service-massage-6', 130, '火山石温热，冬天约得多', { duration: 90 }],
      ],
      小项目: [
        ['艾灸', 6800, 'service-massage-1', 210, '一次两个穴位，衣服会有艾香', { duration: 40 }],
      ],
    },
    technicians: [['陈师傅', 16, '二十年手艺，手重'], ['小周师傅', 6, '力道匀，适合第一次来'], ['兰姐', 2, '擅长头颈，手轻']],
  },
  {
    id: 26, name: '山野健身工坊', sign: '山野', category: 25, industry: 'fitness', front: 'dumbbell-3', districtCode: '421202', address: '咸宁市咸安区长安大道208号三楼',
    place: [29.8513, 114.3157], phone: '0715-5550126', hours: '06:30-22:30', openedDaysAgo: 560, averageSpend: 4900,
    tags: ['按次付费', '有淋浴', '新手友好'],
    intro: '按次付费的小健身房，不用办年卡。两百平，器械不多但都保养得好。按次付费，不卖年卡。早上六点半就开门，练完能洗澡去上班。',
    notes: ['请自带毛巾和室内鞋', '提前两小时可免费取消'],
    menu: {
      自由练: [
        ['单次入场', 2500, 'service-dumbbell-3', 980, '不限时长，含淋浴', { tags: ['不办卡'], duration: 120 }],
        ['十次卡', 19900, 'service-dumbbell-0', 210, '半年内用完，可以借给朋友', { listPrice: 25000, duration: 120 }],
      ],
      课程: [
        ['一对一私教体验', 9900, 'service-dumbbell-6', 130, '先测体态，再练一遍基础动作', { listPrice: 19900, tags: ['首次专享'], duration: 60 }],
        ['晨间瑜伽', 3900, 'service-yoga-4', 260, '八人小班，零基础可来', { duration: 60 }],
        ['肩颈瑜伽', 4900, 'service-yoga-2', 190, '下班后那一班最满', { duration: 60 }],
      ],
    },
    technicians: [['大山', 10, '力量训练，讲得明白'], ['小禾', 14, '瑜伽老师，声音很轻']],
  },
  {
    id: 27, name: '泉里足浴', sign: '泉里', category: 25, industry: 'massage', front: 'footbath-1', districtCode: '421202', address: '咸宁市咸安区温泉路128号',
    place: [29.8396, 114.3266], phone: '0715-5550127', hours: '12:00-01:00', openedDaysAgo: 1350, averageSpend: 12800,
    tags: ['真温泉水', '木桶现刷', '送茶点'],
    intro: '木桶里泡的是山下引来的温泉水。水从温泉管网接过来，四十二度。木桶用一次刷一次，套一次性膜。三五个人可以要大包间。',
    notes: ['饮酒后请勿泡脚', '包间按人数收费，不另收包间费'],
    menu: {
      足浴: [
        ['温泉足浴', 8800, 'service-footbath-1', 640, '温泉水泡二十分钟，再按四十分钟', { tags: ['招牌'], duration: 60 }],
        ['艾草足浴加肩颈', 13800, 'service-footbath-4', 410, '陈艾现煮', { listPrice: 16800, duration: 90 }],
        ['双人足浴套餐', 23800, 'service-footbath-6', 160, '含茶点一份', { listPrice: 27600, tags: ['双人'], duration: 90 }],
      ],
      加项: [
        ['修脚', 5800, 'service-facial-4', 180, '扬州师傅，工具高温消毒', { duration: 30 }],
      ],
    },
    technicians: [['六号 小梅', 1, '手法细，爱笑'], ['九号 老吴', 22, '修脚师傅']],
  },
  {
    id: 28, name: '禾颜皮肤管理', sign: '禾颜', category: 22, industry: 'beauty', front: 'facial-6', districtCode: '421202', address: '咸宁市咸安区金桂路41号',
    place: [29.8526, 114.3285], phone: '0715-5550128', hours: '10:00-21:00', openedDaysAgo: 760, averageSpend: 16800,
    tags: ['先测肤质', '产品现拆', '只接预约'],
    intro: '先测肤质，不合适就劝你别做。一次只接一位客人。先拍照看肤质，该做什么写在纸上带走。产品当面拆封。',
    notes: ['只接预约，请准时', '敏感肌请提前说明'],
    menu: {
      护理: [
        ['基础清洁补水', 12800, 'service-facial-6', 240, '卸妆、清洁、补水面膜', { duration: 70 }],
        ['舒缓修护', 19800, 'service-facial-1', 130, '换季泛红时做', { listPrice: 25800, duration: 90 }],
        ['背部清洁', 16800, 'service-facial-2', 70, '夏天之前约满', { duration: 75 }],
        ['修眉', 2800, 'service-scissors-6', 160, '十五分钟，清爽很多', { duration: 15 }],
      ],
    },
    technicians: [['禾姐', 20, '店主，从业十五年']],
  },
  {
    id: 29, name: '小彩笔艺术教室', sign: '彩笔', category: 23, industry: 'education', front: 'palette-0', districtCode: '421202', address: '咸宁市咸安区书台街102号',
    place: [29.8563, 114.3251], phone: '0715-5550129', hours: '09:00-20:30', openedDaysAgo: 1290, averageSpend: 8000,
    tags: ['小班课', '可试听', '作品展'],
    intro: '画画和钢琴的小班课，先试听再报名。每班不超过六个孩子。学期末在淦河边办一次小画展，孩子自己给作品起名字。',
    notes: ['颜料和围裙由教室准备', '请假提前一天说，可以补课'],
    menu: {
      美术: [
        ['创意美术体验课', 3900, 'service-palette-0', 160, '5到10岁，一节课画完一张带走', { listPrice: 9900, tags: ['可试听'], duration: 90 }],
        ['创意美术（10节）', 88000, 'service-palette-3', 42, '六人小班，颜料全包', { duration: 90 }],
        ['成人油画周末场', 12800, 'service-palette-6', 65, '零基础，三小时画一幅', { duration: 180 }],
      ],
      音乐: [
        ['钢琴一对一', 15000, 'service-piano-5', 96, '五岁起，按节付费', { duration: 45 }],
      ],
    },
    technicians: [['苏老师', 5, '美术教育专业，带班八年'], ['林老师', 11, '钢琴，脾气好']],
  },
  {
    id: 30, name: '毛球宠物洗护', sign: '毛球', category: 31, industry: 'pet', front: 'dog-0', districtCode: '421202', address: '咸宁市咸安区茶花路58号',
    place: [29.8459, 114.3281], phone: '0715-5550130', hours: '09:30-20:30', openedDaysAgo: 300, averageSpend: 9800,
    tags: ['全程可看', '不打镇静', '可接送'],
    intro: '玻璃房里洗澡，主人全程看得见。洗澡间三面玻璃，也能在手机上看。胆小的狗安排在上午，一次只洗一只。',
    notes: ['请带疫苗本', '怀孕或术后的宠物暂不接待'],
    menu: {
      洗护: [
        ['小型犬洗澡', 6800, 'service-dog-0', 340, '10公斤以内，含剪指甲和清耳', { duration: 60 }],
        ['中大型犬洗澡', 12800, 'service-dog-2', 120, '10到30公斤', { duration: 100 }],
        ['猫咪洗澡', 11800, 'service-dog-1', 90, '单独房间，只用低噪吹风', { duration: 80 }],
        ['全身造型', 19800, 'service-scissors-0', 75, '先看照片商量好再剪', { listPrice: 23800, tags: ['需预约'], duration: 150 }],
      ],
    },
    technicians: [['阿毛', 17, '会和狗说话'], ['小鹿', 3, '猫咪专场']],
  },
]
