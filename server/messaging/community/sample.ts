import type { MemberId, ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { daysAgo, inDays, lastAt } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { roughly } from '../../tools/geography/place'
import { countComments } from './comments'
import { comments, likes, type Post, posts, services } from './tables'

export const after = ['shops']

const picture = (name: string) => `/media/town/${name}.svg`

interface PostRow extends Pick<Post, 'type' | 'title' | 'content'>, Partial<Omit<Post, 'type' | 'title' | 'content' | 'createdAt'>> {
  /** In days. */
  age: number
  /** Where its text speaks of the hour: 今早. */
  clock?: string
  /** The members who like it. */
  likes?: number[]
}

const samplePosts: PostRow[] = [
  {
    type: 1, memberId: 3, age: 0, clock: '07:50', title: '淦河边的早晨', content: '今早跑步路过滨河东街，河面一层薄雾，桥上一个人也没有。想拍照的七点前到。',
    pictures: ['view-river-0', 'view-osmanthus-0'], tags: ['晨跑', '淦河'], likes: [1, 2, 4, 5, 6], viewCount: 326,
  },
  {
    type: 2, memberId: 6, age: 0.3, title: '书台街明天上午停水', content: '物业通知，书台街1到60号明天8点到12点检修停水，大家今晚先存点水。', pictures: ['view-street-0'],
    tags: ['停水', '书台街'], likes: [1, 4], viewCount: 512,
  },
  {
    type: 1, shopId: 5, age: 0, clock: '16:20', title: '今晚羊肉到得多，多穿了两百串', content: '下午四点刚到的鲜羊肉，肥瘦正好。前二十桌送一壶酸梅汤。',
    pictures: ['dish-skewers-7', 'view-nightmarket-7'], tags: ['夜宵', '烧烤'], likes: [7, 10], viewCount: 208,
  },
  {
    type: 6, memberId: 1, age: 0.9, title: '九成新通勤自行车', content: '买来骑了三个月，现在上班改走路了。刹车和胎都好，送一把锁。',
    pictures: ['item-bicycle-0'], tags: ['自提'], likes: [8], viewCount: 143,
    extra: { category: '运动户外', original_price: '899', selling_price: '380', contact_phone: '13800000001', location: '淦河大道安家茶门口' },
  },
  {
    type: 3, shopId: 1, age: 1.2, title: '招奶茶店早班店员', content: '早上九点到下午五点，负责煮茶、出杯和收银。没做过也行，带三天。',
    tags: ['包午饭'], likes: [10], viewCount: 260,
    extra: {
      company_name: '安家茶手作奶茶', category_name: '餐饮服务', job_type: '1', salary_min: '3200', salary_max: '4200', salary_unit: '元/月', urgency: '1',
      requirements: '有健康证，手脚勤快', work_address: '淦河大道118号', contact_name: '阿岚', contact_phone: '13800000002',
    },
  },
  { type: 1, memberId: 4, age: 1.5, title: '', content: '山脚的露天温泉池子重新开了，早上人少，水也最清。想带老伴常去泡泡。', pictures: ['view-spring-0'], tags: ['温泉'], likes: [3, 6], viewCount: 197 },
  {
    type: 1, memberId: 7, age: 2, clock: '01:40', title: '夜市收摊前的咸宁', isPrivate: true, content: '一点半了还有人在吃，这个城市睡得比我晚。',
    pictures: ['view-nightmarket-1', 'dish-skewers-1'], tags: ['夜市', '随手拍'], likes: [1, 2, 5, 8, 9, 10], viewCount: 471,
  },
  { type: 2, memberId: 1, age: 2.6, title: '捡到一串钥匙', content: '在金桂路慢桥咖啡门口捡到的，三把钥匙加一个小熊挂件，放在咖啡店吧台了。', tags: ['失物招领'], likes: [6, 7], viewCount: 188 },
  {
    type: 4, memberId: 10, age: 3.2, title: '找一份周末兼职', content: '周六日全天都有空，做过半年收银，也能带小朋友画画。', tags: ['周末'], likes: [], viewCount: 84,
    extra: {
      name: '小夏', gender: '2', age: '22', education: '本科在读', category_name: '餐饮服务', skills: '收银,画画,普通话好', expected_salary_min: '100',
      expected_salary_max: '150', salary_unit: '元/天', contact_phone: '13800000005',
    },
  },
  {
    type: 6, memberId: 6, age: 3.8, title: '三人位布沙发，搬家便宜出', content: '用了两年，没有宠物。坐垫可以拆洗，需要自己来搬，二楼。',
    pictures: ['item-sofa-5'], tags: ['可小刀'], likes: [2], viewCount: 176,
    extra: { category: '家具家电', original_price: '2600', selling_price: '600', contact_phone: '13800000014', location: '书台街老粮站宿舍' },
  },
  { type: 1, shopId: 11, age: 4.4, title: '装修进度：还差一面墙', content: '墙刷好就开门，大概下周末。开门头三天豆花免费添。', pictures: ['service-paint-6'], tags: ['装修中'], likes: [1, 5, 7], viewCount: 233 },
  {
    type: 3, shopId: 31, age: 5, title: '招保洁阿姨五名', content: '按单结算，一天两到三单，路远的有交通补贴。', tags: ['日结'], likes: [6], viewCount: 305,
    extra: {
      company_name: '亮堂家政', category_name: '家政服务', job_type: '2', salary_min: '150', salary_max: '260', salary_unit: '元/天', urgency: '0',
      requirements: '55岁以下，身体健康', work_address: '咸安城区', contact_name: '周经理', contact_phone: '13800000021',
    },
  },
  {
    type: 1, memberId: 5, age: 5.7, title: '自己做的桂花蜜', content: '一层花一层糖，最后倒蜂蜜，放阴凉处半个月。方子在图二，其实没有图二。',
    pictures: ['item-jar-0'], tags: ['桂花', '手作'], likes: [1, 3, 4, 6], viewCount: 289,
  },
  { type: 2, memberId: 9, age: 6.5, title: '周六社区义诊', content: '本周六上午九点，永安大道社区活动室，量血压测血糖，免费。', tags: ['义诊', '老人'], likes: [4, 6], viewCount: 340 },
  {
    type: 4, memberId: 7, age: 7.4, title: '会开车，找配送或司机的活', content: 'C1驾照六年，咸安和赤壁的路都熟，能上夜班。', tags: ['可夜班'], likes: [], viewCount: 112,
    extra: {
      name: '阿强', gender: '1', age: '31', education: '高中', category_name: '司机配送', skills: '驾驶,搬运', expected_salary_min: '4500',
      expected_salary_max: '6000', contact_phone: '13800000015',
    },
  },
  {
    type: 6, memberId: 8, age: 8.2, title: '考研书一箱，有笔记', content: '政治英语都有，笔记写得还算工整。学弟学妹拿去用，不议价了。', districtCode: '420111',
    pictures: ['item-books-7', 'item-notebook-2'], tags: ['自提'], likes: [1, 5], viewCount: 201,
    extra: { category: '图书文具', original_price: '620', selling_price: '80', contact_phone: '13800000016', location: '洪山区珞喻路灯下书屋' },
  },
  {
    type: 1, memberId: 8, age: 9, title: '灯下书屋周六讲老码头', content: '晚上七点，免费，去晚了要站着听。', districtCode: '420111', pictures: ['shop-books-2'],
    tags: ['讲座', '武汉'], likes: [5], viewCount: 118,
  },
  {
    type: 1, memberId: 9, age: 10.5, title: '陆水湖早上有雾', content: '六点半到的，湖面一层白，七点多就散了。', districtCode: '421281', pictures: ['view-river-1'],
    tags: ['赤壁', '陆水湖'], likes: [1, 3, 4], viewCount: 264,
  },
  {
    type: 6, memberId: 2, age: 12, title: '落地扇，去年买的', content: '装了空调用不上了，风大声音小。',
    pictures: ['item-fan-4'], likes: [], viewCount: 75,
    extra: { category: '家具家电', original_price: '199', selling_price: '60', contact_phone: '13800000002', location: '淦河大道118号' },
  },
  { type: 1, memberId: 1, age: 0.05, title: '周末想约人爬潜山', content: '周日早上七点后门集合，走慢线，新手也能来。', pictures: ['view-bamboo-0'], tags: ['约伴'], status: 2 },
  { type: 1, memberId: 1, age: 14, title: '加我领好礼', content: '加好友领好礼，名额有限。', status: 3, rejectReason: '内容像广告，请写清楚是什么活动' },
]

/** By the title of the post. */
const sampleComments: Record<string, [memberId: MemberId, content: string][]> = {
  淦河边的早晨: [[1, '桥上那盏灯还没关的时候最好看。'], [5, '明早一起，七点桥头见。'], [4, '雾天路滑，跑慢点。']],
  书台街明天上午停水: [[4, '谢谢提醒，马上接两桶。'], [1, '老粮站那边也停吗？'], [6, '也停，整条街都在名单上。']],
  捡到一串钥匙: [[7, '小熊是我的！下班去拿，请你喝咖啡。']],
  自己做的桂花蜜: [[6, '糖和花几比几？'], [5, '一斤花八两糖，怕甜就六两。'], [1, '图二在哪里？']],
  九成新通勤自行车: [[8, '周末能看车吗？']],
}

type PromotionRow = [
  shopId: ShopId, age: number, lasts: number, title: string, kind: string, price: string, before: string, shown: string, content: string, notes: string,
]

const samplePromotions: PromotionRow[] = [
  [1, 1.8, 8, '桂花奶茶双人套餐', 'discount', '19.9', '32', 'dish-milktea-1', '两杯金桂珍珠奶茶，糖度各选各的。', '每天限三十份，到店出示本页。'],
  [5, 2.9, 23, '夜宵烤串拼盘', 'discount', '68', '98', 'dish-skewers-7', '羊肉串二十、烤茄子一份、酸梅汤一壶，三个人正好。', '晚上十点以后可用。'],
  [27, 4.1, 40, '单人足浴九十分钟', 'flash_sale', '88', '128', 'view-spring-0', '药包现煮，先泡半小时再按。', '周末请提前一小时打电话。'],
  [8, 6.2, 5, '买生日蛋糕送蜡烛和小面包', 'gift', '', '', 'dish-cake-2', '六寸以上都送，小面包每天烤什么送什么。', '提前一天订。'],
  [19, 3.3, 30, '旧书满三本减十元', 'full_reduction', '', '', 'item-books-7', '贴蓝标的旧书都算，可以混着挑。', ''],
]

type ServiceRow = [
  title: string, category: string, memberId: MemberId, contactName: string, price: number | undefined, priceText: string, shown: string,
  place: [latitude: number, longitude: number], area: string, tags: string[], description: string,
]

const sampleServices: ServiceRow[] = [
  ['通马桶、通下水道', '管道疏通', 7, '阿强', 6000, '60元起', 'service-tap-1', [29.8491, 114.3203], '咸安城区', ['通马桶', '通地漏'], '自带机器，通不了不收钱。一般半小时能到，晚上也接。'],
  ['钟点保洁，老房子也做', '家政保洁', 6, '李姐', 4000, '40元/小时', 'service-broom-3', [29.8549, 114.3238], '书台街、怀德路一带', ['擦玻璃', '做饭'], '做了十二年，熟客多。三小时起，工具我带，垃圾我带走。'],
  ['小面包车搬家拉货', '搬家货运', 7, '阿强', 10000, '100元/趟起', 'service-truck-2', [29.8487, 114.3196], '咸安、赤壁', ['拉货', '搬家'], '能坐两人装一张床。上楼另算，提前说楼层。'],
  ['上门修水电、装灯', '水电维修', 4, '老陈', undefined, '面议', 'service-wrench-4', [29.8615, 114.3172], '咸安城区', ['装灯', '跳闸'], '退休电工，有证。跳闸、换插座、装灯都可以，先看再说价。'],
  ['初中数学家教', '家教辅导', 8, '周同学', 10000, '100元/小时', 'item-notebook-5', [30.5094, 114.3571], '洪山区珞喻路附近', ['数学', '一对一'], '在读研究生，带过四个初三学生。可以先试讲一次，不收钱。' ],
  ['幼儿画画陪伴', '家教辅导', 10, '小夏', 8000, '80元/小时', 'service-palette-6', [29.8520, 114.3275], '金桂路附近', ['画画', '陪伴'], '美术专业在读，带颜料上门，四到八岁合适。'],
  ['遛狗、上门喂猫', '宠物照看', 5, '桂花糕', 3000, '30元/次', 'service-dog-0', [29.8559, 114.3262], '怀德路两公里内', ['遛狗', '喂猫'], '出差旅游找我，每次发视频。节假日请提前三天说。'],
  ['改衣服、换拉链', '缝补改衣', 6, '李姐', 1000, '10元起', 'item-shirt-3', [29.8547, 114.3241], '书台街', ['改裤长', '换拉链'], '家里有台老缝纫机，裤长当天取，大衣要两天。'],
  ['代跑医院、排队取药', '跑腿代办', 3, '小于', 3500, '35元/次', 'item-bag-3', [29.8502, 114.3249], '咸安城区', ['取药', '排队'], '陪老人看病也可以，按半天算。'],
  ['空调清洗移机', '家电清洗', 4, '老陈', 8000, '80元起', 'service-aircon-1', [29.8612, 114.3176], '咸安城区', ['空调', '移机'], '拆洗、加氟、移机都做，夏天最好提前三天约。'],
  ['家常菜上门做', '上门做饭', 2, '阿岚妈妈', 12000, '120元/餐', 'dish-soup-1', [29.8536, 114.3224], '淦河大道附近', ['藕汤', '家宴'], '四菜一汤，菜钱另算。会煨藕汤，老人坐月子的口味都能做。'],
  ['二胡、葫芦丝入门', '兴趣教学', 4, '老陈', 5000, '50元/节', 'service-piano-5', [29.8619, 114.3168], '贺胜路社区活动室', ['二胡', '老年班'], '周二周四上午，五六个人一起学，乐器可以借。'],
]

export default function fill(store: Store) {
  for (const { age, clock, pictures = [], likes: fans = [], ...post } of samplePosts) {
    const createdAt = clock ? lastAt(clock, age) : daysAgo(age)
    const since = Date.now() - Date.parse(createdAt)
    const { id } = store.add(posts, { districtCode: '421202', ...post, pictures: pictures.map(picture), likeCount: fans.length, createdAt })
    for (const memberId of fans) store.add(likes, { kind: 'post', likedId: id, memberId })
    sampleComments[post.title]?.forEach(([memberId, content], index) =>
      store.add(comments, { postId: id, memberId, content, createdAt: new Date(Date.now() - since * (0.8 - index / 5)).toISOString() }))
    countComments(store, id)
  }
  for (const [shopId, age, lasts, title, promotion_type, promotion_price, original_price, shown, content, usage_notes] of samplePromotions) {
    const shop = store.find(shops, shopId)
    store.add(posts, {
      type: 5, shopId, categoryId: shop?.categoryId, title, content, pictures: [picture(shown)], districtCode: shop?.districtCode,
      extra: { promotion_type, promotion_price, original_price, usage_notes }, viewCount: 20 + shopId, createdAt: daysAgo(age), endsAt: inDays(lasts),
    })
  }
  sampleServices.forEach(([title, categoryName, memberId, contactName, price, priceText, shown, [latitude, longitude], area, tags, description], index) =>
    store.add(services, {
      memberId, title, categoryName, contactName, price, priceText, ...roughly({ latitude, longitude }), area, description, tags,
      pictures: [picture(shown)],
      contactPhone: `1380000${1101 + index}`,
      districtCode: latitude > 30 ? '420111' : '421202',
      createdAt: daysAgo(1 + index * 2),
    }))
}
