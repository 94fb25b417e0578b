/** What the shop was paid, at the counter and for cards. */
import { type SQL, sql } from 'drizzle-orm'
import type { Fen, MemberId } from '../../../../src/types/numbers'
import { subMerchantOf } from '../../../billing/wechat-pay'
import { clockOf, dayOf } from '../../../core/town-time'
import { cardMoves } from '../../../loyalty/cards/tables'
import { charged, payments, received } from '../../../sales/payments/tables'
import { dueAtCounter } from '../../../sales/purchases/list'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { read, type Said } from '../../../tools/hearing/said'
import { dayText } from '../../records/aims'
import { money } from '../../records/measure'
import { source } from '../../records/source'
import { boundsOf, lately, today, type When, within } from '../../records/when'
import { clubOf, fewDaysAtOnce, nameIn, namesOf, ofCustomers, servedBy, type Whose } from './whose'

interface Receipt {
  at: string
  memberId?: MemberId
  method: string
  paid: Fen
  /** What went through the method: the rest comes from the operator. */
  charged: Fen
  isCard: number
  claimId?: number
  off: Fen
  fromBalance: Fen
}

const receiptsOf = fewDaysAtOnce((store, { id }, when): Receipt[] => {
  const [from, until] = boundsOf(when)
  const during = (time: SQL) => sql`${time} >= ${from} and ${time} < ${until}`
  return store.db.all<Receipt>(sql`select ${payments.paidAt} as at, ${payments.memberId} as "memberId", ${payments.channel} as method, ${received} as paid, ${charged} as charged, 0 as "isCard", ${payments.claimId} as "claimId", ${payments.discount} as off, ${payments.fromBalance} as "fromBalance"
      from ${payments} where ${payments.shopId} = ${id} and ${payments.state} = 'success' and ${during(sql`${payments.paidAt}`)}
    union all select ${cardMoves.at}, ${cardMoves.memberId}, ${cardMoves.method}, ${cardMoves.paid}, ${cardMoves.paid}, 1, null, 0, 0 from ${cardMoves}
      where ${cardMoves.shopId} = ${id} and ${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0 and ${during(sql`${cardMoves.at}`)} order by at desc`)
})

interface Sum { /** In fen. */ takings: number; sales: number }
const sumUp = (rows: Receipt[]): Sum => ({ takings: rows.reduce((sum, { paid }) => sum + paid, 0), sales: rows.length })
interface Narrowed extends Whose { said: Pick<Said, 'hours' | 'weekdays' | 'without'> }

/** On these days, at the hours and on the days of the week that a question names, and without cards where it leaves these out. */
function paidIn({ said: { hours, weekdays, without }, ...whose }: Narrowed, { from, to }: Pick<When, 'from' | 'to'>): Receipt[] {
  const when = { name: '', from, to, hours, weekdays }
  return receiptsOf(whose, when).filter(({ at, isCard }) => within(when)(at) && !(isCard && without?.includes('卡')))
}
export const paidOn = (asked: Narrowed, days: Pick<When, 'from' | 'to'>): Sum => sumUp(paidIn(asked, days))

const payWays: Record<string, string> = { wechat: '微信', alipay: '支付宝', cash: '现金' }

/** A sum that somebody paid, and no limit. */
const EXACT = new RegExp(`(?<![过满够于止]|(?<!收)到)(?<!\\d)(${NUMBER})[元块](?:钱)?([一二三四五六七八九\\d])?(?=的(?!以)|那[笔单])`)

export function takings(whose: Whose, question: string) {
  const { store, shop } = whose
  let known: Set<MemberId | undefined> | undefined
  const isMember = ({ memberId }: Receipt) => (known ??= new Set(clubOf(store, shop).map(({ memberId }) => memberId))).has(memberId)
  const way = (said: RegExp, called: string, method: string) => ({ said, called, kind: 'way', is: (one: Receipt) => one.method === method })
  // "有没有收到一笔二十八块五的"
  const exact = EXACT.exec(question)
  const sum = exact ? numberOf(exact[1]) + numberOf(exact[2] ?? '零') / 10 : 0
  const first = store.first(payments, { shopId: shop.id, state: 'success' }, 'paidAt')?.paidAt
  // "微信收了多少" asks what went through it.
  const isByWay = /微信|支付宝|现金|现钱/.test(question)
  const rowsOf = (when = lately(30)) => isByWay ? receiptsOf(whose, when).flatMap(one => one.charged ? { ...one, paid: one.charged } : []) : receiptsOf(whose, when)
  const sumOf = (rows: Receipt[], isCard: boolean) => rows.filter(one => Boolean(one.isCard) === isCard).reduce((sum, { paid }) => sum + paid, 0)
  return source<Receipt>('takings', {
    untold: namesOf(servedBy(whose, question)),
    called: '收款', unit: '笔单',
    said: /(?:线下|柜台|店里)?收款|开了(?=几|多少)|开[业店张]|客?单价|做(?:了|得)|营业额|流水|生意|总?收入|进账|进了[^，]{0,2}钱|到账|单子?|账|买(?!了?[些点]?(?:什么|啥|哪))|付款|收|卖(?!了?[些点]?(?:什么|啥|哪))|付(?!宝)|钱|来(?=[^，]{0,3}[单笔])/,
    isSum: true, meaning: '卖卡和充值的钱在卖的那天算，以后用卡不再算。在柜台直接付的不记买了什么。客人每次花多少查visits。',
    usual: today(), note: unnotedOf(whose),
    rows: rowsOf, since: () => first && dayOf(first),
    at: ({ at }) => at, ...ofCustomers(whose),
    call: ({ at, memberId, paid }) => `${dayText(dayOf(at))}${clockOf(at)}${nameIn(whose, { memberId })}付的${money(paid)}`,
    never: /(?:没|未|待)付|卖[^，]{0,4}(?:什么|啥|哪)|有[^，]{1,6}卖[吗不没]|约的?(?:是)?(?:几点|什么时候)/,
    traits: [
      ...exact ? [{ said: new RegExp(exact[0]), called: `${sum}元`, is: (one: Receipt) => one.paid === Math.round(sum * 100) }] : [],
      way(/微信/, '微信', 'wechat'), way(/支付宝/, '支付宝', 'alipay'), way(/现金|现钱/, '现金', 'cash'),
      { said: /卖[^，]{0,3}卡|办卡|充值|卡(?=的?收入|的?钱)|会员卡(?![付刷支消用])|买[^，]{0,3}卡/, called: '卖卡充值', not: '不算卖卡充值', is: ({ isCard }) => Boolean(isCard) },
      { said: /[用拿]了?(?:零钱|余额)(?:付(?:的|了)?)?|(?:零钱|余额)[付买]/, called: '用零钱', is: ({ fromBalance }) => fromBalance > 0 },
      { said: /用了?[^，]{0,3}券/, called: '用券', not: '没用券', is: ({ claimId }) => Boolean(claimId), can: ({ isCard }) => !isCard },
      { said: /会员(?!卡|折)/, called: '会员付', not: '不是会员付', kind: 'whom', is: isMember }, { said: /散客|非会员/, called: '其他客人付', kind: 'whom', is: one => !isMember(one) },
    ],
    values: [
      { said: /收|进了|卖(?!了?[些点]?(?:什么|啥|哪))|付(?!宝)|营业额|流水|生意|花|进账|一笔|单子/, called: '收款', unit: '元块', most: '最大', least: '最小', isPlain: true, of: ({ paid }) => paid },
      { said: /[赚挣](?!钱[吗不没])了?|利润/, called: '收款', unit: '元块', most: '最大', least: '最小', isPlain: true, of: ({ paid }) => paid, note: `${unnotedOf(whose)}成本和开销App里没有记。` },
      { said: /(?<!比.*)少收|(?:减(?![去掉])|[让省])了?|优惠|便宜/, called: '券减了', unit: '元块', most: '减得最多', least: '减得最少', of: ({ off }) => off },
      { said: /零钱[抵付]|红包抵|抵/, called: '零钱抵了', unit: '元块', most: '抵得最多', least: '抵得最少', of: ({ fromBalance }) => fromBalance },
      { said: /忙|冷清|闲/, called: '', unit: '', most: '最忙', least: '最闲', of: () => 1, tell: count => `${Math.round(count)}笔` },
    ],
    parts: [{ said: /(?:用|拿|是)什么付|怎么付|付款方式|哪种方式/, of: ({ method }) => payWays[method] ?? method }],
    more: (rows, when) => (sumOf(rows, true) && sumOf(rows, false) ? `，其中卖会员卡和充值${money(sumOf(rows, true))}` : '') + tellCounter(whose, when, rows.length > 0),
  })
}

/** What these records leave out of a shop that nobody can pay in the app. */
export const unnotedOf = ({ store, shop }: Whose) => subMerchantOf(store, shop.id) === undefined ? '店里直接收的钱App不记。' : ''

/** A shop that took nothing in the app, or can't, has earned something all the same. */
export function tellCounter(whose: Whose, when: When | undefined, hasTaken: boolean): string {
  if (!when || when.hours || when.weekdays || hasTaken && !unnotedOf(whose)) return ''
  const { orders, sum } = dueAtCounter(whose.store, whose.shop.id, when)
  return orders ? `，另外核销了${orders}单，${money(sum)}在店里付` : ''
}

const ARRIVED = /刚|到账|到了?(?:没有?|吗)|到没到/
const SUM = new RegExp(`(${NUMBER})[元块](?:钱)?([一二三四五六七八九\\d])?`)
const HOUR = 3_600_000

/** A cashier hands out what was paid: just this sum, and just now. */
export function tellArrived(whose: Whose, question: string): string | undefined {
  const [, yuan, tenth = '零'] = SUM.exec(question) ?? []
  if (!yuan || !ARRIVED.test(question) || read(question).days.length) return undefined
  const all = receiptsOf(whose, today())
  const told = (one: Receipt) => `${clockOf(one.at)}${payWays[one.method] ?? ''}收了${money(one.paid)}（${nameIn(whose, one)}）`
  const sum = Math.round((numberOf(yuan) + numberOf(tenth) / 10) * 100) as Fen
  const [same] = all.filter(({ paid, charged }) => [paid, charged].includes(sum))
  if (same && Date.parse(same.at) > Date.now() - HOUR) return `有，${told(same)}。`
  if (same) return `刚才没有。今天付过${money(sum)}的，最近一笔是${told(same)}。`
  return `没有，今天没收到${money(sum)}的。${all.length ? `最近一笔是${told(all[0])}。` : '今天还没有收款。'}`
}
