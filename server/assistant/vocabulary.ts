/** What residents ask for: how they say it, and how the town's records speak of it. */
import type { CategoryId } from '../shops/categories'

export interface Kind {
  /** As an answer calls it. */
  name: string
  /** What is done with it. What is bought shows products, everything else shops. */
  verb: '吃' | '喝' | '买' | '找'
  said: string[]
  /** Words in the name, tags or menu of a shop. A kind without them holds everything in its categories. */
  found: string[]
  categories?: CategoryId[]
  /** Words in what neighbours offer each other. */
  neighbours?: string[]
}

type Row = [verb: Kind['verb'], name: string, said: string, found: string, extras?: { categories?: CategoryId[]; neighbours?: string }]

const rows: Row[] = [
  ['吃', '早餐', '早餐 早点 早饭 过早 早上吃 吃早', '过早 早点 热干面'],
  ['吃', '夜宵', '夜宵 宵夜 半夜饿 大半夜吃', '夜宵 烧烤'],
  ['吃', '火锅', '火锅 涮肉 涮锅', '火锅'],
  ['吃', '烧烤', '烧烤 烤串 撸串 烤肉', '烧烤 烤串'],
  ['吃', '粉面', '面条 吃面 面馆 拉面 吃粉 嗦粉 粉面 米线', '热干面 汤面 米粉 牛杂粉'],
  ['吃', '鱼', '吃鱼 鱼馆 江鲜 河鲜 海鲜 烤鱼 虾蟹', '鱼'],
  ['喝', '汤', '喝汤 煲汤 炖汤 喝点汤 热汤', '鸡汤 藕汤 煨汤', { categories: [17] }],
  ['吃', '辣的', '辣 川菜 湘菜 重口味', '火锅 小龙虾 烧烤 酸辣', { categories: [17] }],
  ['吃', '清淡的', '不辣 不吃辣 不能吃辣 不要辣 别放辣 清淡 养胃 养生 牙口 牙不好 好消化', '鸡汤 藕汤 三鲜', { categories: [17] }],
  ['吃', '家常菜', '家常菜 湖北菜 本地菜 特色菜 炒菜', '湖北菜 家常 热菜'],
  ['找', '聚餐的馆子', '请客 聚餐 家宴 聚会 一家人 一大家子 接待 宴请', '包间 家宴', { categories: [17] }],
  ['吃', '甜品', '甜品 甜点 糖水 冰淇淋 冰激凌 下午茶 甜食 甜的', '糖水 蛋糕房 点心'],
  ['喝', '奶茶', '奶茶 果茶', '奶茶 果茶'],
  ['喝', '咖啡', '咖啡 拿铁', '咖啡'],
  ['喝', '喝的', '喝的 饮料 饮品 喝点 喝什么 口渴 解渴', '奶茶 果茶 咖啡'],
  ['喝', '酒', '喝酒 喝两杯 买酒 啤酒 小酌', '酒水'],
  ['吃', '好吃的', '好吃 美食 吃的 吃什么 吃啥 吃点 吃饭 吃个饭 饭店 餐厅 餐馆 馆子 小吃 午饭 午餐 中饭 晚饭 晚餐 饿 外卖', '', { categories: [17] }],

  ['买', '礼物', '礼物 送什么 送礼 送点什么 送女朋友什么', '礼盒 花束 桂花糕'],
  ['买', '特产', '特产 伴手礼', '桂花糕 蜂蜜 青砖茶'],
  ['买', '蛋糕', '蛋糕 生日', '蛋糕'],
  ['买', '面包', '面包 吐司', '面包 吐司'],
  ['买', '水果', '水果 果篮 橙子 桔子 橘子', '水果 果篮'],
  ['买', '鲜花', '鲜花 买花 花店 玫瑰 订花 送花 买束花 一束花', '花束 花篮'],
  ['买', '柴米油盐', '超市 便利店 杂货 买菜 买米 大米 食用油 鸡蛋 蔬菜 日用品', '粮油 生鲜 日用'],
  ['买', '衣服', '衣服 裙子 女装 男装 外套 裤子 鞋子 买鞋', '女装 男女同款 鞋包'],
  ['买', '母婴用品', '奶粉 奶瓶 尿不湿 宝宝用品 婴儿用品 母婴 玩具', '喂养 玩具 洗护', { categories: [24] }],
  ['买', '书', '买书 书店 旧书 小说', '书屋'],
  ['买', '茶叶', '茶叶 买茶 砖茶 茶具 茶馆', '青砖茶 茶具 红茶罐装'],
  ['买', '好物', '商品 买点什么 买东西 好物', ''],
  ['找', '数码店', '手机 电脑 数码 耳机 充电器', '数码'],

  ['找', '理发', '理发 剪头 剪发 剪个头 烫头 烫发 染发 染头 发型 美发', '剪发 染烫'],
  ['找', '美甲', '美甲 做指甲 指甲', '美甲'],
  ['找', '皮肤护理', '美容 皮肤 护肤 做脸 祛痘 脸上', '皮肤管理'],
  ['找', '推拿', '按摩 推拿 肩颈 颈椎 腰疼 腰酸 肩膀 脖子 背疼 浑身酸', '推拿'],
  ['找', '足浴', '足浴 泡脚 洗脚 修脚 足疗 温泉', '足浴'],
  ['找', '健身', '健身 瑜伽 撸铁 减肥 锻炼 私教 运动', '健身 瑜伽'],
  ['找', '宠物洗护', '宠物 狗 猫', '宠物洗护 犬洗澡', { neighbours: '遛狗 喂猫' }],
  ['找', '兴趣班', '兴趣班 画画 学画 钢琴 学琴 美术 培训班 学音乐', '美术 钢琴', { neighbours: '画画 二胡' }],
  ['找', '家教', '家教 补课 辅导 数学 补习', '家教', { neighbours: '家教' }],
  ['找', '坐坐的地方', '约会 坐坐 坐着 见个面 谈事 坐一会 看书', '咖啡 河景'],
  ['找', '好玩的', '好玩 玩的 去哪玩 哪里玩 去哪儿玩 消遣 周末去哪 遛娃 带娃去哪 带孩子去哪 带小孩去哪 带爸妈 带老人 放松 去处 解闷', '', { categories: [23, 25] }],

  ['找', '保洁', '保洁 打扫 家政 钟点工 擦玻璃 搞卫生 大扫除 阿姨 收拾屋子', '保洁', { neighbours: '保洁' }],
  ['找', '家电维修', '空调 冰箱 洗衣机 油烟机 热水器 电视坏 家电 制冷 风扇', '家电', { neighbours: '空调' }],
  ['找', '水电维修', '跳闸 没电 电工 装灯 换灯 灯泡 插座坏 水电 灯坏 灯不亮', '水电', { neighbours: '水电' }],
  ['找', '管道疏通', '马桶 下水道 疏通 地漏 水管 漏水 水龙头 堵了', '疏通', { neighbours: '管道' }],
  ['找', '搬家', '搬家 拉货 搬东西 搬运', '搬家', { neighbours: '搬家' }],
  ['找', '开锁', '开锁 换锁 门锁 锁芯 指纹锁 配钥匙 进不了门 忘带钥匙 忘了带钥匙 钥匙丢 锁在门外 反锁', '开锁'],
  ['找', '月嫂育婴', '月嫂 育婴 育儿嫂 坐月子 月子 保姆 找人带娃 帮忙带娃', '月嫂'],
  ['找', '改衣服', '改衣 换拉链 改裤 裤脚 裤长 缝补', '改衣', { neighbours: '改衣' }],
  ['找', '跑腿', '跑腿 取药 陪诊 排队 代办 陪老人看病', '跑腿', { neighbours: '跑腿' }],
  ['找', '上门做饭', '上门做饭 做饭阿姨 会做饭', '上门做饭', { neighbours: '上门做饭' }],
  ['找', '上门师傅', '服务 师傅 上门 维修 修东西 帮忙', '', { categories: [31], neighbours: '上门 师傅 维修 保洁 搬家 管道' }],
  ['找', '好店', '好店 店铺 商家 商户 逛逛 逛街 什么店 哪些店 有啥店 推荐 随便', '', { categories: [4, 17, 18, 19, 22, 23, 24, 25, 28, 29] }],
]

const words = (text: string) => text.split(' ').filter(Boolean)

export const kinds: Kind[] = rows.map(([verb, name, said, found, { categories, neighbours = '' } = {}]) =>
  ({ verb, name, said: words(said), found: words(found), categories, neighbours: words(neighbours) }))

/** The kind that a text speaks of: the longest word decides, of equal ones the first in the list above. */
export function kindIn(text: string): Kind | undefined {
  const spoken = kinds.map(kind => ({ kind, length: Math.max(0, ...kind.said.filter(word => text.includes(word)).map(word => word.length)) }))
  const longest = Math.max(...spoken.map(({ length }) => length))
  return longest ? spoken.find(({ length }) => length === longest)!.kind : undefined
}

/** What a place has or allows, by the words in its tags. */
const amenityRows: [name: string, said: string, found: string][] = [
  ['包间', '包间 包厢 雅间', '包间'],
  ['停车位', '停车 车位 开车去', '停车'],
  ['能带宠物', '带狗 带猫 带宠物 宠物友好', '带宠物'],
  ['适合带孩子', '带孩子 带小孩 带娃 带宝宝 老人孩子 儿童椅', '儿童 小孩'],
  ['能坐下办公', '插座 办公 自习 写作业 看电脑', '插座 自习'],
  ['露天座', '露天 露天座位 户外 室外 外面坐 坐外面', '露天 户外座'],
  ['河景', '河景 看河 靠窗 风景', '河景'],
  ['24小时营业', '24小时 通宵 二十四小时', '24小时'],
  ['送货上门', '送货 配送 外送 送到家 能送', '送货 送达 配送'],
  ['无线网', 'wifi 无线网 上网', 'WiFi'],
  ['充电桩', '充电桩 电车充电', '充电桩'],
  ['无障碍设施', '无障碍 轮椅', '无障碍'],
  ['适合拍照', '拍照 打卡 出片', '拍照'],
  ['现场音乐', '现场音乐 驻唱 乐队', '现场音乐'],
]

export interface Amenity { name: string; said: string[]; found: string[] }

const amenities: Amenity[] = amenityRows.map(([name, said, found]) => ({ name, said: words(said), found: words(found) }))

export const amenitiesIn = (text: string): Amenity[] => amenities.filter(({ said }) => said.some(word => text.includes(word)))
