/** What can be done for a shop, and what it takes: whoever refuses coupons, or has no money or nobody to help, hears of what remains. */
import { dayOf } from '../../../core/town-time'
import { lastSeen } from '../../../loyalty/customers/standing'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { dayText } from '../../records/asks'
import type { Telling } from '../fixed'
import { nameOf } from '../named'
import type { Question } from '../question'
import { LETTER } from '../ways/customers'
import { missedIn } from './figures'
import { bestOf, couponFor } from './usual'

type Means = 'coupons' | 'discounts' | 'money' | 'people' | 'videos' | 'prices'
type Goal = 'return' | 'newcomers' | 'quiet' | 'busy' | 'earn'

const NOT = '(?:(?<![要该想会能])不|别|莫|(?<!有)没有?|冇得?)(?:想|要|能|愿意|打算|准备|用|靠|再|怎么)*'
const refusals: [means: Means, said: string, called: string][] = [
  ['coupons', `${NOT}(?:发|送|用|给|做)?(?:优惠)?券`, '不发券'], ['discounts', `${NOT}(?:打折|降价|便宜|优惠|让利|搞活动)`, '不打折'], ['money', `${NOT}(?:花|出|投|要)?(?:什么|啥|多少)?钱|免费`, '不花钱'],
  ['people', `${NOT}(?:请|招|雇|加|找)(?:得起)?(?:人|帮手|兼职)|[一1]个?人(?:看店|忙|做)|(?:没有?|冇得?)(?:人手|帮手)`, '不请人'], ['videos', `${NOT}(?:时间)?(?:弄|拍|搞|会|做|发)*(?:抖音|视频|直播)`, '不拍视频'], ['prices', `${NOT}涨价?`, '不涨价'],
]
const refusedIn = (words: string) => refusals.filter(([, said]) => new RegExp(said).test(words))

/** Those who used to come, with the day since when they don't: a word to each by name does more than any offer. */
function missed(asked: Question): string {
  const some = missedIn(asked).map(member => `${nameOf(asked.store, member)}（${dayText(dayOf(lastSeen(member)))}后没来）`)
  return some.length ? `，先写给${some.join('、')}` : ''
}

/** Nothing is ready there before somebody comes. */
const isByAppointment = ({ shop: { type } }: Question) => type === 2 || type === 3

interface Measure { serves: Goal[]; takes?: Means[]; tell: string | ((asked: Question) => string) }
/** The surest first. */
const measures: Measure[] = [
  { serves: ['return'], tell: asked => `发一句话就行，不用附券${missed(asked)}：${LETTER}，选“指定会员”。` },
  { serves: ['busy'], tell: '请客人先在你的店铺页面下单，写好几点来拿，你错开时间做。' },
  { serves: ['busy'], tell: asked => `能提前做的趁闲时做好，忙的时候主推${bestOf(asked)}，费工夫的那几样先点“下架”。` },
  { serves: ['quiet'], tell: asked => `提前发条站内信：“${isByAppointment(asked) ? `这几天${bestOf(asked)}不用排，想约就约` : `${bestOf(asked)}刚做好，订了来拿不用等`}”：${LETTER}。` },
  { serves: ['quiet', 'newcomers'], tell: '在“AI自媒体”往社区发一条，写清楚现在有什么、卖到几点。' },
  { serves: ['newcomers'], tell: '把“员工推广”里的海报放在收银台和隔壁店，扫一下就是会员。' },
  { serves: ['newcomers'], tell: '把“SEO画像”写全，附近的人问小管家时就会说到你。' },
  { serves: ['return', 'earn'], tell: '记住常客爱点什么，进门就说“还是老样子？”，走时说一句“下次给您留着”。' },
  { serves: ['earn', 'quiet'], tell: asked => isByAppointment(asked) ? '做完当场约好下一次：“下回还是这个时候？”记在本子上，到日子提醒他。' : `把${bestOf(asked)}放到菜单第一位，结账时顺口问一句“要不要再带一份小的”。` },
  { serves: ['return', 'newcomers'], takes: ['discounts'], tell: '请他们办张次卡或储值卡，卡里有钱，自然会再来。' },
  { serves: ['quiet', 'return', 'earn'], takes: ['coupons', 'discounts'], tell: asked => `发一张${couponFor(asked)}，一两周内有效。` },
  { serves: ['earn'], takes: ['discounts'], tell: '两样搭成一份卖，比分开买便宜一两块。' },
  { serves: ['newcomers', 'quiet'], takes: ['money', 'discounts'], tell: '在“红包管理”给附近的人发红包，打开App就能领。' },
  { serves: ['newcomers'], takes: ['videos'], tell: '拍一条15秒的短视频：先拍做的过程，最后拍门头。' },
  { serves: ['busy'], takes: ['people', 'money'], tell: '只在最忙的那两小时请个钟点工，问我“几点最忙”。' },
  { serves: ['earn'], takes: ['prices'], tell: '挑卖得最稳的一款涨一块，看两周再动下一款。' },
]
const MOST = 3

const BUDGET = new RegExp(`(?:预算|只有|最多|手[里上头]有|不超过|拿)\\D{0,5}?(${NUMBER})[元块]?|(${NUMBER})[元块]?(?:钱)?(?:的)?(?:预算|以内)`)
/** What they can spend, in yuan. */
export const budgetIn = (words: string): number | undefined => { const found = BUDGET.exec(words); return found ? numberOf(found[1] ?? found[2]) : undefined }

/** A sum buys so many red packets. */
const spend = (sum: number) => `把${sum}元放进“红包管理”，每个1元能发${sum}个，附近的人都能领，没领完的退回来。`

/** What serves the aim, without what they rule out and with what they can spend. */
const reach = (goal: Goal) => (asked: Question): string => {
  const refused = refusedIn(asked.words)
  const budget = goal === 'newcomers' ? budgetIn(asked.words) : undefined
  const left = measures.filter(({ serves, takes = [] }) => serves.includes(goal) && !takes.some(means => refused.some(([name]) => name === means)))
  const told = [...budget ? [spend(budget)] : [], ...left.map(({ tell }) => typeof tell === 'string' ? tell : tell(asked))].slice(0, MOST)
  const without = refused.map(([, , called]) => called).join('、')
  return `${without ? `${without}也有办法` : '可以这样'}：\n${told.map((tip, index) => `${index + 1}. ${tip}`).join('\n')}`
}

/** By the questions that name them. */
export const measured = {
  不花钱怎么让老客回来: reach('return'),
  冷清的时候不打折怎么办: reach('quiet'),
  五百块钱怎么宣传: reach('newcomers'),
  '一个人忙不过来，又不想请人': reach('busy'),
  不涨价怎么多赚点: reach('earn'),
} satisfies Record<string, Telling>
