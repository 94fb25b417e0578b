import type { MemberId, ShopId } from '../../../src/types/numbers'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { scoreShop } from '.'
import { reviews } from './tables'

export const after = ['shops']

interface Extras { tags?: string[]; pictures?: string[]; reply?: string; anonymous?: true; unpublished?: true }
/** The product counts from 1 as the shop lists it, 0 is the shop as a whole. After the score may come those for taste, environment and service. */
type Row = [shopId: ShopId, product: number, memberId: MemberId, scores: number[], daysAgo: number, content: string, extras?: Extras]

const rows: Row[] = [
  [1, 1, 1, [5, 5, 4, 5], 1, '桂花味很正，不是香精那种。三分糖刚刚好，珍珠到最后一口还是软的。', { tags: ['味道好', '会再来'], pictures: ['dish-milktea-1'], reply: '谢谢小安！下次试试桂花冻，我请您加一份。' }],
  [1, 4, 5, [5, 5, 4, 5], 3, '真的是一整颗橙子，喝完还能吃果肉。', { tags: ['料足'] }],
  [1, 2, 4, [4, 4, 4, 4], 8, '青砖茶做奶茶头一回喝，有点像小时候的茶味，就是杯子小了点。', { tags: ['有特色'] }],
  [1, 5, 7, [3, 4, 3, 3], 15, '柠檬茶好喝，周六晚上等了二十五分钟。', { tags: ['排队久'], reply: '周末加了一个人手，抱歉让您久等。' }],
  [1, 0, 3, [5, 5, 5, 5], 22, '跑完步买一杯不加糖的，坐在河边正舒服。', { tags: ['位置好'] }],
  [2, 1, 6, [5, 5, 3, 4], 2, '从小吃到大，豆皮还是那个味，糯米一粒一粒的。', { tags: ['老味道'] }],
  [2, 2, 3, [4, 5, 3, 4], 9, '面窝要趁热，凉了就普通了。早上七点半去要排十个人。', { tags: ['趁热吃', '排队久'] }],
  [3, 3, 5, [5, 5, 5, 5], 4, '订到了靠窗位，一边涮肉一边看河。双人餐两个女生吃不完。', { tags: ['环境好', '分量足'], pictures: ['dish-hotpot-3'] }],
  [3, 1, 7, [4, 5, 4, 3], 12, '红锅香，不齁。就是人多的时候喊服务员要喊三遍。', { tags: ['上菜慢'] }],
  [3, 5, 9, [5, 5, 4, 5], 30, '鲜切牛肉是真鲜切，八秒捞起来最嫩。', { tags: ['食材新鲜'] }],
  [4, 1, 1, [5, 5, 3, 4], 5, '芝麻酱一拌开整条街都香。七块钱，还要什么自行车。', { tags: ['性价比高'] }],
  [4, 2, 8, [4, 4, 3, 4], 18, '从武汉过来玩特意来吃的，牛肉厚，面稍微硬了点。' ],
  [4, 4, 4, [2, 3, 2, 2], 26, '牛杂偏咸，说了少盐还是咸。桌子也没人收。', { tags: ['偏咸'], reply: '对不住您，已经和后厨说了，下次来给您单独做一碗。' }],
  [5, 1, 7, [5, 5, 4, 5], 1, '凌晨一点还有热的羊肉串，救命恩人。', { tags: ['营业到很晚', '味道好'], pictures: ['dish-skewers-7'] }],
  [5, 5, 10, [4, 5, 3, 4], 6, '虾个头匀，蒜蓉的汤汁拌面绝了，露天有点蚊子。', { tags: ['当季'] }],
  [5, 4, 3, [3, 3, 3, 3], 20, '烤翅外面有点糊，里面倒是入味。' ],
  [6, 1, 4, [5, 5, 5, 5], 3, '藕粉得拉丝，汤里没放味精喝得出来。给老母亲打包了一罐。', { tags: ['用料实在', '适合家人'], pictures: ['dish-soup-1'] }],
  [6, 7, 6, [5, 5, 4, 5], 11, '过年一大家子订的六人餐，八个人吃都够。', { tags: ['分量足', '适合聚会'] }],
  [6, 3, 9, [4, 4, 4, 5], 33, '鱼新鲜，就是包间空调声音大。', { anonymous: true }],
  [7, 1, 5, [5, 5, 5, 5], 2, '桂花拿铁不甜，奶泡细。二楼坐了一下午，老板还续了水。', { tags: ['安静', '适合办公'] }],
  [7, 2, 8, [5, 5, 5, 4], 14, '手冲附的小卡片写得很认真，豆子是周二刚烘的。', { tags: ['专业'] }],
  [8, 1, 6, [5, 5, 4, 5], 7, '孙子生日订的，奶油不腻，字写得好看，还送了蜡烛。', { tags: ['奶油好', '准时'], pictures: ['dish-cake-0'] }],
  [8, 6, 1, [4, 4, 4, 4], 16, '买了两盒桂花糕带去外地，朋友都说好，就是保质期短。', { tags: ['伴手礼'] }],
  [9, 1, 3, [5, 5, 4, 4], 10, '爬完山来一锅鸡汤，锅巴泡进去那一口值了。', { tags: ['适合聚会'] }],
  [10, 2, 10, [4, 5, 2, 4], 13, '小摊子没座位，端着吃的，胡椒味够劲。', { tags: ['烟火气'] }],
  [12, 1, 9, [5, 5, 4, 5], 19, '鱼是自己挑的，称完当面杀。去赤壁出差必来。', { tags: ['食材新鲜'] }],
  [13, 1, 8, [5, 5, 3, 4], 4, '考研那一年的早饭都是它，涨了五毛钱也认了。', { tags: ['老味道', '性价比高'] }],
  [14, 1, 8, [4, 4, 5, 4], 9, '二楼自习位有插座，橙子茶喝到后面有点苦。', { tags: ['适合自习'] }],
  [15, 3, 6, [5, 0, 0, 5], 5, '鸡蛋壳上还沾着草，蛋黄颜色深。打电话下单也给送。', { tags: ['新鲜', '送货快'] }],
  [15, 1, 4, [5, 0, 0, 5], 17, '新米煮粥起一层米油，吃了三袋了。', { tags: ['回头客'] }],
  [16, 1, 7, [4, 0, 0, 5], 8, '有两个橙子坏了，发了照片马上退钱，还多送了一个。', { tags: ['售后好'], reply: '应该的，坏果一定赔。' }],
  [20, 1, 1, [5, 0, 0, 5], 12, '说送给妈妈，老板配了浅粉的，她高兴了一个礼拜。', { tags: ['会搭配'], pictures: ['item-bouquet-1'] }],
  [23, 1, 3, [5, 0, 5, 5], 6, '没有推销办卡，剪完问我要不要再短一点。', { tags: ['不推销', '手艺好'] }],
  [23, 3, 5, [4, 0, 4, 5], 21, '烫完第三天有点毛躁，回去免费修了一次。', { tags: ['售后好'] }],
  [25, 1, 1, [5, 0, 4, 5], 9, '对着电脑一周的脖子，四十五分钟救回来了。陈师傅手重，怕疼的选小周。', { tags: ['手法好'] }],
  [26, 1, 9, [4, 0, 4, 4], 15, '按次付费太适合我这种三天打鱼的人了，晚上七点人多。', { tags: ['不办卡'] }],
  [27, 1, 4, [5, 0, 5, 5], 24, '水是热的温泉水，泡完走路都轻。', { tags: ['放松'] }],
  [31, 2, 6, [5, 0, 0, 5], 4, '油烟机擦得能照人，阿姨走的时候把垃圾也带下去了。', { tags: ['干净', '守时'] }],
  [32, 1, 1, [5, 0, 0, 5], 28, '先量了说不缺氟，只洗了洗，没有乱收钱。', { tags: ['实在', '价格透明'] }],
  [33, 2, 10, [2, 0, 0, 2], 31, '说好九点到，十点半才来。东西倒是没磕碰。', { tags: ['迟到'], reply: '那天前一单拖了时间，已退您50元，抱歉。' }],
  [34, 1, 7, [5, 0, 0, 5], 3, '半夜把钥匙锁屋里，二十分钟就来了，看了身份证才开。', { tags: ['快', '正规'] }],
  [30, 1, 40, [4, 0, 5, 5], 0.2, '我家狗第一次洗澡没有发抖。', { unpublished: true }],
]

const given = (score = 0) => score || undefined

export default function fill(store: Store) {
  for (const [shopId, product, memberId, scores, age, content, extras = {}] of rows) {
    store.add(reviews, {
      shopId, memberId, content,
      productId: product ? shopId * 100 + product : undefined,
      score: scores[0], taste: given(scores[1]), environment: given(scores[2]), service: given(scores[3]),
      anonymous: extras.anonymous ?? false,
      tags: extras.tags ?? [],
      pictures: (extras.pictures ?? []).map(name => `/media/town/${name}.svg`),
      replies: extras.reply ? [extras.reply] : [],
      published: !extras.unpublished,
      createdAt: daysAgo(age),
    })
  }
  for (const shopId of new Set(rows.map(([shopId]) => shopId))) scoreShop(store, shopId)
}
