/** What one sentence says by itself: what is looked for, under which conditions, or which fact is asked. */
import { numberOf, timeIn, type TimeOfDay } from './time-words'
import { amenitiesIn, type Amenity, type Kind, kindIn } from './vocabulary'

export type Fact = 'about' | 'hours' | 'phone' | 'address' | 'price' | 'menu' | 'reviews' | 'offers' | 'booking' | 'amenity'
export type Order = 'near' | 'cheap' | 'rated'

/** What somebody looks for. */
export interface Search {
  among: 'shops' | 'offers' | 'posts'
  /** The question itself: the town's records may know a word of it. */
  text: string
  kind?: Kind
  amenities: Amenity[]
  order?: Order
  /** The most that it may cost, in yuan. */
  budget?: number
  open?: 'now' | TimeOfDay
  wantsPrice?: boolean
  posts?: 'jobs' | 'seekers' | 'secondhand' | 'news'
  /** Another district than the one where the asker is. */
  district?: string
}

const facts: [fact: Fact, words: RegExp][] = [
  ['phone', /电话|号码|联系方式|怎么联系/],
  ['hours', /几点|营业时间|(开门|关门|打烊|营业|开着|还开|休息|上班)(了|着)?(吗|没|不|么|$)|什么时候(开|关)|来得及/],
  ['address', /在哪|地址|怎么走|怎么去|位置|多远|远不远|远吗|哪条路|导航/],
  ['price', /多少钱|贵不贵|贵吗|贵么|人均|价格|价位|什么价|收费|便宜吗|工资|薪水|待遇/],
  ['offers', /优惠|券|红包|打折|折扣|活动|满减/],
  ['menu', /招牌|菜单|推荐菜|必点|卖什么|卖啥|有什么|有啥|点什么/],
  ['booking', /预订|预定|预约|订位|订座|订个位|订得到|外卖|能来吗|能约/],
  ['reviews', /怎么样|好吃吗|好喝吗|好不好|差评|评价|口碑|靠谱|值得|咋样/],
]
export const factIn = (text: string) => facts.find(([, words]) => words.test(text))?.[0]

const orders: [order: Order, words: RegExp][] = [
  ['cheap', /便宜|实惠|划算|平价|省钱|不贵|太贵|贵了|有点贵|性价比|学生党|最低价/],
  ['near', /太远|有点远|最近的|近一点|近点|近一些|离我近|离我最近|离得近|走路/],
  ['rated', /评分|口碑|最好|哪家好|好评|靠谱|人气|热门|最火|高档|好一点|好点的/],
]

export function searchIn(text: string): Search {
  const kind = kindIn(text)
  const posts = postsIn(text, kind)
  return {
    among: posts ? 'posts' : /优惠|券|红包|打折|折扣|满减|薅羊毛|活动/.test(text) ? 'offers' : 'shops',
    text,
    posts,
    kind,
    amenities: amenitiesIn(text),
    order: orders.find(([, words]) => words.test(text))?.[0],
    budget: budgetIn(text),
    open: timeIn(text) ?? (/现在|这会儿|这个点|此刻|还开|开着|营业|没关门/.test(text) ? 'now' : undefined),
    wantsPrice: /多少钱|什么价|价格|怎么收费|贵吗/.test(text),
  }
}

export const hasCondition = ({ amenities, order, budget, open }: Search) => amenities.length > 0 || Boolean(order ?? budget ?? open)

function postsIn(text: string, kind?: Kind): Search['posts'] {
  if (/求职|找活|会干活的人|想招|招个人|帮我招/.test(text)) return 'seekers'
  if (/招(?!牌|待)|找工作|找个工作|兼职|工作机会|打工/.test(text)) return 'jobs'
  if (/二手|闲置|转让|有人[卖出转]|旧(沙发|家具|家电|车)/.test(text)) return 'secondhand'
  // Who lost his key needs a locksmith first.
  if (!kind && /帖子|动态|新鲜事|社区|大家在聊|热闹|发生什么|停水|停电|通知|失物|捡到|丢了|义诊/.test(text)) return 'news'
  return undefined
}

const BUDGET = /(\d+|[一二两三四五六七八九]?十[一二三四五六七八九]?|[一二两三四五六七八九]百)(?:块钱?|元)?(?:以内|以下|之内|左右|内|能|够|可以)|(?:人均|不超过|预算)(\d+)/

function budgetIn(text: string): number | undefined {
  const said = BUDGET.exec(text)
  const amount = said?.[1] ?? said?.[2]
  if (!amount) return undefined
  return amount.endsWith('百') ? numberOf(amount.slice(0, -1)) * 100 : numberOf(amount)
}

/** What any question may hold besides its subject. */
const FILLING = new RegExp([
  '附近|请问|现在|[今明]天|周[末一二三四五六日]|早上|上午|中午|下午|晚上|这会儿|什么|怎么|多少|可以|一次|具体|联系|老板|商家|方便|[开关]门|营业',
  '[这那]个?店|[这那你您他她它咱]们?家?|最后|[一两几二三四五六七八九十]?[家个点条]',
  '[我的了着吗呢吧啊呀嘛么是有没能会要想还也都就去到来最更太很再又不在离得哪里儿些开关打和跟请帮\\d ]',
].join('|'), 'g')

/** What a question is about: 药房 in "药房还开着吗", nothing in "几点关门". */
export function subjectIn(text: string, { amenities }: Search): string {
  const asked = [...[...facts, ...orders].map(([, words]) => words), BUDGET, ...amenities.flatMap(({ said }) => said)]
  return asked.reduce<string>((rest, words) => rest.replace(new RegExp(words, 'g'), ' '), text).replace(FILLING, '')
}
