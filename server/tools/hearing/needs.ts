/** What people need of a town, also what this one lacks. How they say it stands in `hearing/questions/residents`, under the same name. */
import type { CategoryId } from '../../catalog/shops/categories'
import { lessonsOf } from './lessons'
import { Glossary, listed } from './words'

export interface Need {
  name: string
  /** As an answer calls it. */
  called: string
  /** What is done with it. What is bought shows products, everything else shops. */
  verb: '吃' | '喝' | '买' | '找'
  /** Words in the name, tags or menu of a shop. A need without them is content with everything in its categories. */
  found: string[]
  categories?: CategoryId[]
  /** Words in what neighbours offer each other. */
  neighbours: string[]
  /** Words in what the community tells of it. */
  told: string[]
  /** What else it is called without naming any single thing; work that has no such words may be called anything. */
  any: string[]
  /** Where to look while the town has none. */
  instead?: string
  /** What comes closest while the town has none. */
  kin?: string
}

type Row = Partial<Record<'called' | 'told' | 'found' | 'neighbours' | 'any' | 'instead' | 'kin', string>> & Pick<Need, 'categories'>

const FOOD: CategoryId[] = [17]

const rows = {
  吃: {
    早餐: { any: '早饭 早茶 过早', found: '过早 早点 热干面 豆皮', categories: FOOD },
    夜宵: { any: '宵夜 消夜', found: '夜宵 烧烤 夜市 凌晨' },
    火锅: { found: '火锅' },
    烧烤: { any: '撸串', found: '烧烤 烤串 羊肉串' },
    粉面: { any: '面条 面馆 粉馆', found: '热干面 汤面 米粉 牛杂粉', categories: FOOD },
    螺蛳粉: { found: '螺蛳粉', kin: '粉面' },
    酸辣粉: { found: '酸辣粉', kin: '粉面' },
    小龙虾: { found: '小龙虾' },
    鱼: { found: '鱼', categories: FOOD },
    海鲜: { found: '海鲜 蟹', kin: '鱼' },
    粥: { found: '粥 稀饭', kin: '早餐' },
    饺子: { found: '饺 馄饨' },
    披萨: { found: '披萨 牛排 西餐' },
    炸鸡汉堡: { found: '汉堡 炸鸡 鸡排', kin: '烧烤' },
    日韩料理: { found: '寿司 日料 韩国 泰国' },
    自助餐: { found: '自助', kin: '火锅' },
    清真菜: { found: '清真' },
    素食: { any: '吃素 素菜', found: '素馅 素食 素拼 时蔬 竹笋 红菜薹', categories: FOOD },
    卤味: { found: '鸭脖 卤味 卤菜 熟食' },
    家常菜: { any: '炒菜 小炒 土菜 饭菜', found: '湖北菜 家常 热菜', categories: FOOD },
    辣的: { found: '火锅 小龙虾 烧烤 酸辣', categories: FOOD },
    清淡的: { found: '鸡汤 藕汤 汤面 清蒸 清炒 豆腐', categories: FOOD },
    热乎的: { found: '火锅 鸡汤 藕汤 热干面', categories: FOOD },
    甜品: { any: '甜食 甜点 下午茶', found: '糖水 蛋糕房 点心 豆花' },
    小吃: { any: '零嘴 小食', found: '小吃 面窝 煎饺 小食', categories: FOOD },
    好吃的: { categories: FOOD },
  },
  喝: {
    汤: { found: '鸡汤 藕汤 煨汤', categories: FOOD },
    奶茶: { found: '奶茶 果茶' },
    咖啡: { found: '咖啡' },
    喝的: { found: '奶茶 果茶 咖啡 豆浆 米酒 绿豆汤 酸梅汤' },
    酒: { any: '喝酒', found: '酒水 啤酒' },
  },
  买: {
    蛋糕: { any: '蛋糕店', found: '蛋糕' },
    面包: { any: '糕点 点心 面包店', found: '面包 吐司 点心 桂花糕' },
    水果: { any: '鲜果 水果店', found: '水果 果篮' },
    鲜花: { any: '花 花束 花店', found: '花束 花篮' },
    绿植: { any: '盆栽 植物 花 花店', found: '绿植 绿萝 龟背竹' },
    菜和粮油: { any: '菜 青菜 小菜 蔬菜 粮油 生鲜 菜场 菜市场', found: '时蔬篮 生鲜 粮油' },
    大米: { any: '米', found: '新米 大米' },
    日用品: { any: '超市 便利店 小卖部 杂货店 零食', found: '日用 粮油 生鲜' },
    衣服: { any: 't恤 服装 女装 男装 服装店 穿', found: '男女同款 女装', categories: [29] },
    鞋和包: { any: '鞋 鞋子 包 包包 鞋店', found: '鞋包 布包 帆布鞋', categories: [29] },
    母婴用品: { any: '玩具 母婴店', found: '喂养 玩具 洗护', categories: [24] },
    书: { any: '书店 文具', found: '书屋 旧书 文具' },
    茶叶: { any: '茶 茶叶店', found: '青砖茶 茶具 红茶罐装 青砖', categories: [4] },
    礼物: { any: '礼品 东西 伴手礼 送什么 买什么 送领导 送老师 送长辈 送客户 送朋友 送点 送个 带什么 带点', found: '花束 桂花糕 果篮 送礼 伴手礼 绿植 布包 蜂蜜 手工皂 生日蛋糕 玩具 陈青砖' },
    特产: { any: '土特产 带回去 带回家', found: '桂花糕 蜂蜜 青砖茶' },
    数码配件: { any: '数码 配件 数码店', found: '数码' },
    烟酒: { any: '烟 酒', found: '白酒 红酒 烟酒', kin: '日用品' },
    家具: { any: '五金 建材', found: '家具 五金 建材' },
    家电: { any: '电器', found: '家电城 电器' },
    首饰和化妆品: { any: '首饰 化妆品', found: '首饰 珠宝 黄金 化妆品' },
    药: { any: '药店 药房', found: '药店 药房', neighbours: '取药', instead: '附近的在手机地图里查得准' },
    辅具: { called: '这类辅具', found: '轮椅 助听器 医疗器械' },
    宠物用品: { found: '狗粮 猫粮 猫砂', kin: '宠物洗护' },
    眼镜: { found: '眼镜' },
    电动车和自行车: { found: '电动车 自行车' },
    体育用品: { found: '体育用品 渔具' },
    花圈寿衣: { found: '寿衣 花圈 香烛' },
    烟花爆竹: { found: '鞭炮 烟花 对联' },
    彩票: { found: '彩票' },
    好物: { any: '东西 商品' },
  },
  找: {
    聚餐: { found: '包间 家宴', categories: FOOD },
    坐坐: { found: '咖啡 河景' },
    理发: { any: '剃头 剪头 头发 寸头 平头 光头 短发 洗头 发型 造型 刘海', found: '剪发 染烫' },
    美甲: { any: '指甲 卸甲', found: '美甲' },
    皮肤护理: { any: '皮肤 做脸 洗脸 护肤 美容 清洁 长痘', found: '皮肤管理 补水' },
    推拿: { any: '按摩 推背 肩膀 腰背 脖子 颈椎 腰疼', found: '推拿' },
    足浴: { any: '洗脚 泡脚 按脚 捏脚 足疗', found: '足浴' },
    健身: { any: '锻炼 撸铁 跑步 减肥 教练 私教', found: '健身 瑜伽' },
    游泳和打球: { called: '游泳和打球的地方', found: '游泳 球馆 台球' },
    画画: { found: '美术 油画', neighbours: '画画' },
    钢琴: { found: '钢琴' },
    二胡: { found: '二胡', neighbours: '二胡' },
    兴趣班: { found: '美术 钢琴', neighbours: '画画 二胡' },
    别的培训: { called: '这种培训', found: '舞蹈 跆拳道 书法 英语班 围棋 吉他' },
    家教: { found: '家教', neighbours: '家教' },
    出去玩: { found: '温泉 油画', told: '露天温泉' },
    带孩子玩: { called: '专门带孩子玩的地方', found: '亲子 乐园 淘气堡', kin: '画画' },
    游乐场和景点: { called: '这种玩的地方', found: '游乐 乐园 公园 密室 棋牌 采摘' },
    旅馆: { found: '旅馆 宾馆 酒店 民宿', instead: '订房的软件上更全' },
    KTV: { found: 'KTV' },
    电影院: { found: '电影院 影城' },
    网吧: { found: '网吧 网咖' },
    照相馆: { found: '照相 摄影 证件照' },
    打印店: { found: '打印 复印' },
    快递点: { found: '快递 驿站' },
    驾校: { found: '驾校' },
    修车店: { found: '洗车 汽修 补胎' },
    加油站: { called: '加油和充电的地方', found: '加油站' },
    干洗店: { found: '干洗 洗衣店' },
    修鞋修表: { found: '修鞋 修表' },
    修手机: { found: '修手机 手机维修 电脑维修', kin: '数码配件' },
    修自行车和电动车: { found: '修自行车 修电动车 电动车维修' },
    修家具: { found: '修家具 木工' },
    学校和幼儿园: { found: '幼儿园 托儿所 早教', instead: '可以问问当地的教育局和社区' },
    养老院: { found: '养老院' },
    图书馆: { found: '图书馆 自习' },
    医院: { found: '诊所 牙科', neighbours: '医院', instead: '附近的在手机地图里查得准' },
    宠物医院: { found: '宠物医院 兽医' },
    银行: { found: '银行' },
    办事的地方: { called: '这个地方', found: '律师' },
    中介和金融: { called: '这类中介', found: '会计 中介' },
    婚庆: { found: '婚庆 司仪' },
    算命: { found: '算命' },
    纹身: { found: '纹身' },
    刻章: { found: '刻章 印刷' },
    收废品: { found: '废品' },
    旧手机回收: { found: '以旧换新' },
    送水送气: { found: '桶装水 液化气' },
    种子和农资: { found: '种子 农资 饲料' },
    租车租物: { called: '出租这个的', found: '租车 出租' },
    灭虫: { found: '灭虫 除虫 消杀' },
    修门窗: { found: '门窗 换玻璃 纱窗' },
    补墙: { found: '补漆 防水 刷墙' },
    装修: { found: '装修 防水' },
    装宽带: { found: '宽带', instead: '打宽带公司的客服电话最快' },
    保洁: { found: '保洁', neighbours: '保洁' },
    家电维修: { found: '家电维修', neighbours: '空调' },
    家电清洗: { found: '拆洗 家电清洗 油烟机清洗 空调清洗', neighbours: '空调清洗' },
    水电维修: { found: '水电', neighbours: '水电' },
    水管维修: { found: '水龙头 水管', neighbours: '水电 管道' },
    管道疏通: { found: '疏通', neighbours: '管道' },
    搬家: { found: '搬家', neighbours: '搬家' },
    开锁: { found: '开锁' },
    月嫂育婴: { found: '月嫂', neighbours: '育婴' },
    照顾老人: { found: '护工 陪护', neighbours: '陪老人' },
    改衣服: { found: '改衣服', neighbours: '改衣' },
    接孩子: { called: '接送孩子的', found: '接送孩子', neighbours: '接孩子 接送', instead: '可以在社区发一条，写上学校和时间，顺路的街坊看到会联系你' },
    跑腿: { found: '跑腿', neighbours: '跑腿' },
    上门做饭: { found: '上门做饭', neighbours: '上门做饭 家常菜' },
    上门师傅: { categories: [31], neighbours: '维修 水电 管道' },
    宠物洗护: { found: '宠物洗护 犬洗澡' },
    照看宠物: { found: '宠物寄养', neighbours: '遛狗 喂猫' },
    好店: {},
  },
} satisfies Record<Need['verb'], Record<string, Row>>

export type NeedName = { [Verb in keyof typeof rows]: keyof typeof rows[Verb] }[keyof typeof rows]

/** 收废品 is work, and who does it 收废品的. */
const BY_WORK = /^[修收送灭补装租刻改算纹].*(?<!店)$/

export const needs = new Map(Object.entries<Record<string, Row>>(rows).flatMap(([verb, named]) => Object.entries(named).map(([name, { called = BY_WORK.test(name) ? `${name}的` : name, found = '', neighbours = '', any = '', told = '', ...row }]): [string, Need] =>
  [name, { name, called, verb: verb as Need['verb'], found: listed(found), neighbours: listed(neighbours), any: listed(any), told: listed(told), ...row }])))

/** Who types no more than that names the thing. */
const SHORT = 4

let known: Glossary<Need> | undefined

/** What somebody needs who says a word: 枇杷 is 水果. */
export const vocabulary = (): Glossary<Need> => known ??= new Glossary(lessonsOf('residents').flatMap(({ wish, words, questions }) => {
  const need = needs.get(wish)
  return need ? [[need, [...words, ...questions.filter(({ length }) => length <= SHORT), ...need.any, need.name]] as const] : []
}))

export const needOf = (word: string): Need | undefined => vocabulary().get(word)

/** What any word for a shop is made of. */
const OF_SHOPS = '店铺馆摊家子'

/** 早点摊 and 水果篮 are 早餐 and 水果 in other words, 虾饺 is a thing of its own. What is only described, such as 辣的, has no such things. */
export function isParticular({ name, found, any }: Need, said: string): boolean {
  const known = [name, ...found, ...any]
  return found.length > 0 && !name.endsWith('的') && !known.some(word => word.length > 1 && said.includes(word)) && Array.from(said).some(char => !known.join('').includes(char) && !OF_SHOPS.includes(char))
}

/** Work that somebody does: 磨刀, 洗羽绒服. */
export const isWork = (said: string): boolean => /^[洗修补换配学刻租办装化剪染剃磨考寄打拍做通擦刮]./.test(said)

/** One eats it, drinks it or buys it. */
export const isThing = (word: string): boolean => !['找', undefined].includes(needOf(word)?.verb)
