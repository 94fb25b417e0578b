/** Under which conditions something is looked for, and what is asked about it: each row holds the ways to say it. */
import { NUMBER, numberOf } from './numbers'
import { Glossary, listed } from './words'

/** What a place has or allows, by the words in its tags. */
const amenityRows: [name: string, said: string, found: string][] = [
  ['包间', '包间 包厢 雅间 单间吃饭', '包间'],
  ['停车位', '停大巴 停货车 停车场 没地方停 开车去 停大车 停得下 停哪 车停哪 车停哪里 停车 停车位 车位 好停车 停车方便', '停车'],
  ['能带宠物', '宠物能带 宠物能进 宠物进店 狗能带 狗能进 猫能带 带狗 带猫 带宠物 宠物友好 能带狗 带着狗', '带宠物'],
  ['儿童椅', '儿童椅 婴儿椅 宝宝椅', '儿童椅'],
  ['适合带孩子', '能带小孩 带小孩 带着小孩 小孩餐 带小孩去 适合小孩 小孩能吃 小孩能去 小孩可以', '儿童椅 母婴室 孩子'],
  ['有插座、能坐下来', '带电脑 办公 自习 写作业 看电脑 写东西 充电 充个电 充一下电 插座 插头', '插座 自习'],
  ['露天座', '露天 户外 室外 外面坐 坐外面', '露天 户外座'],
  ['河景', '河景 看河 看到河 看得到河 看得见河 能看河 靠河 靠窗 风景 江景 景色', '河景'],
  ['24小时营业', '24小时 通宵 二十四小时', '24小时'],
  ['送货上门', '送货 配送 外送 送到 送到家 能送 能不能送 送不送 送得到 送不送得到 送一下 送上门 送外卖 外卖 送过来 送过去 送货上门 上门送 配送费 运费 起送 包送 送吗 不送 晚上送 几点送', '送货 送达 送到家 配送'],
  ['无线网', 'wifi 无线网 上网', 'WiFi'],
  ['充电桩', '充电桩 电车充电 电动车充电', '充电桩'],
  ['无障碍设施', '无障碍 轮椅 坐轮椅 推轮椅 带轮椅 坡道', '无障碍'],
  ['适合拍照', '拍照 拍视频 拍抖音 打卡 出片 网红 好看的店', '适合拍照 出片 打卡'],
  ['现场音乐', '现场音乐 驻唱 乐队', '现场音乐'],
  ['能上门', '能上门 上门吗 能来家里 到家里来 来家里 上门 到家服务', '上门'],
  ['糖度可以减', '不太甜 不甜 不要太甜 别太甜 少糖 低糖 微糖 半糖 三分糖 甜度低 糖尿病 血糖高', '糖度 低糖 无糖 甜度低'],
  ['无糖', '无糖 有无糖 不加糖 不放糖 不含糖 零糖', '无糖 不加糖 不另外加糖'],
  ['素的', '吃素 吃斋 不沾荤 不吃荤 不吃肉', '素馅 素食 素拼 时蔬 竹笋 红菜薹'],
  ['安静', '安静 不吵 不太吵 别太吵 清静', '安静 包间 坐一下午 看书'],
  ['能寄到外地', '寄 寄给 寄一箱 邮寄 寄过去 能寄 寄到外地 快递过去 包邮', '邮寄 快递 寄送'],
  ['在一楼', '走不动楼梯 不爬楼 不用爬楼 一楼 爬不了楼', '一楼'],
  ['母婴室', '喂奶 母婴室 哺乳 换尿布 热水冲奶', '母婴室'],
  ['出餐快', '快餐 吃啥快 快的 出餐快 上菜快 赶时间 不用等 快点吃完', '十分钟'],
]

export interface Amenity { name: string; found: string[] }

/**
 * Each entry can be heard by its phrases and also by its own name, which is added to the list.
 * `found` holds other words: those to look for in a place's tags.
 */
export const amenities = new Glossary<Amenity>(amenityRows.map(([name, said, found]) => [{ name, found: listed(found) }, [...listed(said), name]]))

export type Order = 'near' | 'cheap' | 'rated' | 'dear' | 'sold' | 'new' | 'late' | 'early'

/**
 * `satisfies` makes the compiler demand phrases for each `Order`, so a new order without a line
 * here fails to build. The cast is needed because `Object.entries` turns the keys into plain
 * strings.
 */
export const orders = new Glossary<Order>(Object.entries({
  cheap: '便宜 便宜点 便宜一点 别太贵 不要太贵 不太贵 最便宜 便宜的 实惠 划算 平价 省钱 不贵 太贵 贵了 有点贵 性价比 学生党 最低价 经济',
  near: '近 最近的 近一点 近点 近一些 离我近 离我最近 离得近 走路 太远 有点远 更近 近的 就近 离家近 最近的那家',
  dear: '贵点的 贵一点 贵一点的 贵的 最贵 最贵的 上档次 高档点 高级点',
  sold: '最受欢迎 人气最高 人气 热门 最火 生意最好 生意好 销量最高 卖得最好 去的人多',
  new: '新开 新开的 新店 刚开业 刚开的 最新开',
  late: '最晚的 最晚 最晚关门 关门最晚 关得最晚 开到最晚 开得最晚 开最晚 最晚打烊',
  early: '开得早 开门早 最早开门 开门最早 开得最早 最早几点开门 最早营业 最早开',
  rated: '最好 好评 服务好 服务最好 态度好 靠谱 高档 好一点 好点的 哪家好 口碑好 评分高 评分最高 手艺好 正宗 最正宗 最好吃 味道好 评价好 好一点的 有名',
} satisfies Record<Order, string>).map(([order, said]) => [order as Order, listed(said)]))

export type Fact = 'about' | 'hours' | 'phone' | 'address' | 'price' | 'menu' | 'reviews' | 'offers' | 'booking' | 'amenity' | 'detail'

/**
 * `Partial` lets facts go without phrases: `about` and `amenity` have none here, so this glossary
 * can't yield them.
 */
export const facts = new Glossary<Fact>(Object.entries({
  phone: '电话 号码 联系方式 怎么联系 电话号码 联系',
  hours: '上班吗 上不上班 营不营业 开不开门 开吗 收摊 几点收 几点收摊 几点能去 几点 营业时间 开门 关门 打烊 营业 开着 还开 休息 几点开门 几点关门 不开门 没开门 怎么没开 什么时候开 什么时候关 来得及 关了 开了 几点营业 开没开 关没关 几点下班',
  detail: '要提前订 提前订 要预约 用预约 坐几个人 坐多少人 坐得下 要多久 多久 多长时间 要好久 够几个人',
  address: '走路多久 走路要多久 走过去多久 走多久 走到 几楼 几层 哪条街上 哪条路上 什么街 什么路 什么位置 走过去 走路过去 怎么到 怎么过来 在哪看 在哪 在哪里 地址 怎么走 怎么去 位置 多远 远不远 远 远吗 哪条路 导航 哪条街 离我多远 怎么过去',
  price: '几块钱 几元 收多少 要多少 花多少 得多少 多少钱 要钱吗 要钱 收钱吗 很贵 好贵 贵不贵 贵吗 贵 人均 价格 价位 什么价 收费 便宜吗 工资 薪水 待遇 价钱 多少 几块',
  offers: '优惠 券 优惠券 红包 打折 折扣 活动 满减 团购 特价',
  menu: '教什么 教些什么 教什么的 做什么的 干什么的 卖什么的 有些什么 有什么项目 有什么课 招牌 菜单 推荐菜 必点 卖什么 有什么 点什么 招牌菜 有哪些 吃什么好 特色菜 喝什么好',
  booking: '帮我订 帮我约 帮我预约 帮我预订 预订 预定 预约 订位 订座 订得到 能来吗 能约 订桌 订 约 来不来 能来 上门吗',
  reviews: '几分 多少分 评分 正规 正不正规 怎么样 好吃 好吃吗 好喝吗 好喝 好不好 差评 评价 口碑 靠谱吗 值得 值得去 好不好吃 味道怎么样',
} satisfies Partial<Record<Fact, string>>).map(([fact, said]) => [fact as Fact, listed(said)]))

/**
 * The amount is the first capture group of each form in `BUDGETS`, and `budgetIn` reads just that
 * group. Whatever is added around it must use `(?:…)`, or the wrong piece is taken for the amount.
 */
const MONEY = `(${NUMBER})(?:来|多|把)?`
/** "三百以内", "人均五六十", "只有二十块", "十块钱能吃啥"; "两块钱的红包" sets no limit, and "不低于五十" none above. */
const YUAN = '(?:块钱?|元)'
const AT_MOST = '(?:人均|超过?|高于|不到|(?<!不)低于|(?<!不)少于|预算|只有|就剩|最多|控制在|(?:兜里|身上|手里|口袋里)(?:就|只)?(?:有|剩)?)'
/**
 * The forms are tried from top to bottom, and the first that fits wins, wherever in the sentence
 * it stands. The lookahead after `AT_MOST` keeps "最多五个人" from becoming a budget of five. Without
 * the `g` flag, `exec` starts at the beginning each time, so these shared expressions carry
 * nothing over between calls.
 */
const BUDGETS = [
  `${MONEY}${YUAN}?(?:以内|以下|之内|左右|上下|封顶|打住|预算)`,
  `${AT_MOST}(?:大概|差不多)?${MONEY}(?!个|人|位|次|天|点|岁|月)`,
  `${MONEY}够`, `比${MONEY}${YUAN}(?:钱)?(?:便宜|低|少)`, `${MONEY}${YUAN}的(?!红包|券)`,
  `${MONEY}${YUAN}[^ ]{0,3}(?:能|够|可以|吃|内|那种|的零花|预算)`, `(?:花|用|带了?|拿)${MONEY}${YUAN}`, `(?:^| )(?:大概|差不多)?${MONEY}${YUAN}(?= |$)`,
  // "二三十的"
  '[二三四五六七八九]([三四五六七八九]十)(?:来?[块元]钱?)?(?:的|左右|$)',
].map(form => new RegExp(form))
/**
 * In yuan: a smaller amount is not taken for a budget, so "三块以内" gives `undefined`.
 */
const LEAST = 5

/** The most that it may cost, in yuan. */
export function budgetIn(text: string): number | undefined {
  // "十几块" is less than twenty.
  const [, tens] = /([二三四五六七八九]?十)几(?:块|元)/.exec(text) ?? []
  // The upper end of the range: "三十几块" captures 三十 and gives 30 + 10 = 40. This returns before
  // `BUDGETS` is tried, so it needs no word such as 以内 beside it.
  if (tens) return numberOf(tens) + 10
  // When no form fits, "0" stands in and falls below `LEAST`, so the answer is `undefined` and not
  // a budget of zero.
  const said = BUDGETS.map(form => form.exec(text)?.[1]).find(Boolean)
  const amount = numberOf(said ?? '0')
  return amount >= LEAST ? amount : undefined
}

/**
 * One group for each way to count: "五个人", "三口人", "一家四口". Only one of them is filled in a match,
 * which is why `peopleIn` takes the first that is defined. The lookaheads keep 人民 and 客单 from
 * being counted as people or guests.
 */
const PEOPLE = new RegExp(`(${NUMBER})来?[个位]?(?:多个)?(?:大?人(?!民)|朋友|同事|同学|客(?!单))|(${NUMBER})口人|一家(${NUMBER})口`)
/**
 * The number assumed when a gathering is mentioned without a count.
 */
const PARTY = 8

const BOTH = new RegExp(`(${NUMBER})[个位]?(?:成人|大人)[^ ]{0,2}(${NUMBER})[个位]?(?:小孩|老人)`)

/** How many come, where they say so. */
export function peopleIn(text: string): number | undefined {
  // This must be tried before `PEOPLE`, which would stop at the adults: "三个大人一个小孩" is 3 + 1 = 4
  // here, but would be 3 there.
  const [, grown, others] = BOTH.exec(text) ?? []
  if (grown) return numberOf(grown) + numberOf(others)
  const said = PEOPLE.exec(text)
  // A number that is said goes before the guess: "五个人聚餐" gives 5, "聚餐" alone gives `PARTY`.
  // Without either the answer is `undefined`, so callers can tell that nothing was said.
  return said ? numberOf(said[1] ?? said[2] ?? said[3]) : /一大家|一家老小|聚餐|聚会/.test(text) ? PARTY : undefined
}
