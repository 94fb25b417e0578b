/** What a resident has bought, where, and for how much. */
import { shops } from '../../../catalog/shops/tables'
import { laidOut } from '../../../core/laid-out'
import { dayAfter, dayOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Days, monthBefore } from '../../../tools/hearing/period'
import { type Limit, limitText, type Said } from '../../../tools/hearing/said'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import { shopOf } from '../find/town'
import { myFootprints, myPayments } from '../tell/pages'
import type { Asked } from './asked'
import { purchases, type Spent, spentBy } from './purchases'
import { type Chosen, compare, dateWords, isMeant, type Rows, type Sort, sortIn, sumOf, tellClause, UNITS, yuan } from './rows'
import { callShops, type Own, reach, shopCalled } from './shops'

/**
 * tellSpending asks for one of these early on: its text takes the place of the "not found" reply,
 * or goes in front of the figures.
 */
export const bill: Rather[] = [
  [/导出|表格|报销|发给我|对账/, '怎么导出上个月的消费记录，公司要报销', '记录不能导出，可以截图；要报销，请店家开发票。'],
  [/删/, '消费记录可以删除吗,不想让老婆看到买礼物', '消费记录删不掉，只有登录你的账号的人才看得到。'],
  [/自动扣|每个月扣|每月扣|银行扣|被人盗/, '银行扣了一百多是什么钱', 'App里不会自己扣钱。是谁扣的，在微信的账单里点开那一笔就能看到；自动续费在微信的“支付设置”里关。'],
  [/没收到|没付|付过了/, '定金付了 店里说没收到', '付没付成，看“交易记录”：写着“已完成”就是付成了，拿给店家看。'],
]

/** "昨天付的十九块是买的什么", "那笔奶茶三十块" */
const SUM = new RegExp(`(${NUMBER})(?:多)?(?:块|元)([一二三四五六七八九\\d](?!\\d))?`, 'g')
/**
 * In fen: "三块五" is 3 × 100 + 5 × 10 = 350. The groups are read by position, so NUMBER must hold no
 * capturing group of its own.
 */
const sumsIn = (about: string) => [...about.matchAll(SUM)].map(([, sum, rest = '0']) => numberOf(sum) * 100 + numberOf(rest) * 10)

/** Asks for the shop, not for the sum. */
const WHERE = /叫什么|那家|店名|电话|联系/
/** Speaks of no single shop, and of no haircut. */
const MEALS = /吃饭|吃喝|外面吃|餐饮|吃的上|吃东西/
/**
 * Words for a single purchase. They lift the thirty-day window in tellSpending and cut what
 * chosenOn finds to its first row.
 */
const ONE = /[那这][次回笔顿趟]|上[次回]|刚才|刚刚|最近一[次回笔]|最后一[次回笔]/

const THIRTY_DAYS = 30

/** "这个月是不是花多了" compares with the one before. */
const MORE = /花多了|花得多不多|花超(?!过)|花得[太有]/
/**
 * The period just before, up to the day ahead of this one's start: a week from the 15th is set
 * against the 8th to the 14th. Other periods give undefined, and tellSpending then makes no such
 * comparison.
 */
const before = ({ name, from }: Days): Days | undefined => name === '本月' ? { name: '上个月', from: monthBefore(from), to: dayAfter(from, -1) } : name === '本周' ? { name: '上周', from: dayAfter(from, -7), to: dayAfter(from, -1) } : undefined

/** What was bought where they say, by what they say, and not where they say no. */
function boughtThere(asker: Own, { said, shop }: Asked, rows: Rows<Spent>): Chosen<Spent> & { where: string } {
  // A shop that they leave out isn't in town for them.
  const all = spentBy(asker).filter(({ shopId }) => shopOf(asker.town, shopId))
  const meant = shop(undefined, said.about)
  // "A和B" is looked up piece by piece, and a piece that names no shop drops out without failing
  // the rest.
  const without = said.without?.split(/[和跟与、]/).flatMap(one => shop(undefined, one)?.shop.id ?? []) ?? []
  // A named shop wins over the talk of meals, so the filter by type is off once one is meant.
  const isFood = !meant && MEALS.test(said.about)
  const where = meant ? `在${meant.shop.name}` : isFood ? '吃的喝的' : said.without ? `除了${said.without}，` : ''
  return {
    found: all.filter(({ shopId }) => (!meant || shopId === meant.shop.id) && !without.includes(shopId) && (!isFood || asker.store.find(shops, shopId)?.type === 4)),
    called: '', where, worth: rows.worth,
  }
}

export function tellSpending(asker: Own, asked: Asked): Answer {
  const { said, clauses, shop, rather } = asked
  const rows = purchases(asker.store)
  const meant = shop(undefined, said.about)
  const suggestions = [myPayments, myFootprints]
  // An unsure match is a shop in town, not one they bought from, so it is offered as a guess
  // before any sums are reckoned.
  if (meant && !meant.sure) return { text: `没查到你在这样的店里消费过，可能没在这个App里付。附近有${reach(meant.shop, asker)}，是不是它？`, suggestions: [...callShops([meant.shop]), myPayments] }
  const there = boughtThere(asker, asked, rows)
  // With a limit the number is a bound, as in "超过五百", and must not be looked for as a payment.
  const sums = said.limit ? [] : sumsIn(said.about)
  // A sum in whole yuan also fits what has odd fen: 1900 finds 1980, as that rounds down to 1900.
  // "十九块八" is 1980 and needs just that. What was paid, the price and the charge are each tried,
  // since people may recall any of them.
  const paid = there.found.filter(({ amount, price, charged }) => sums.some(sum => [amount, price, charged].some(own => own === sum || !(sum % 100) && Math.floor(own / 100) * 100 === sum)))
  // Taken for the latest, here and in chosenOn, so spentBy has to give the newest first.
  const last = there.found.at(0)
  if (last && WHERE.test(said.about)) return tellWhere(asker, paid.at(0) ?? last, there.found)
  const advice = rather(bill)?.text
  if (sums.length && !paid.length) return { text: advice ?? `没查到这一笔，多半不是在这个App里付的，微信的账单里能看到是谁收的。${last ? `最近一次是${rows.one(last)}。` : ''}`, suggestions }

  // These questions look at the whole history. A shop, a "last time" or an average would come out
  // wrong if older purchases were cut off.
  const isWhole = said.isEver || meant || ONE.test(said.about) || said.wants.best || /平均|[几多哪]少?家/.test(said.about)
  // Today is one of the thirty, hence 1 - 30 = -29: on 30 June the window opens on 1 June.
  const usual: Days = { name: isWhole ? '' : `近${THIRTY_DAYS}天`, from: isWhole ? '' : dayAfter(dayOf(), 1 - THIRTY_DAYS), to: dayOf() }
  // "刷卡刷了几次，一共多少钱" asks the sum of these.
  let carried: Sort<Spent> | undefined
  const chosenOn = (clause: Said, days: Days): Chosen<Spent> => {
    // A clause without a sort of its own takes the one carried from an earlier clause. Where shops
    // are left out, the sort is sought in the whole question.
    const sort = sortIn(rows.sorts, { ...said, about: said.without ? said.about : clause.about }) ?? carried
    // Rows that fit a named sum go before the rest. The limit is the clause's own, while its hours
    // fall back to those of the question.
    const found = (paid.length ? paid : there.found).filter(row => isMeant(rows, { ...said, limit: clause.limit, hours: clause.hours ?? said.hours }, days, row) && (!sort || sort.is(row)))
    return { found: ONE.test(said.about) || said.wants.last ? found.slice(0, 1) : found, called: [days.name, said.weekdays?.name, said.hours?.name, there.where, sort?.called, said.limit && !said.wants.yesNo && `${limitText(said.limit)}的`].filter(Boolean).join(''), worth: sort?.worth ?? rows.worth }
  }
  const sumOn = (span: Days) => ({ name: span.name, sum: sumOf(chosenOn(said, span)) })
  const earlier = MORE.test(said.about) && said.days.length === 1 ? before(said.days[0]) : undefined
  const parts = said.sides.map(hours => ({ name: hours.name, sum: sumOf(chosenOn({ ...said, hours }, said.days.at(0) ?? usual)) }))
  // A length of 0 is falsy, so without an earlier period or sides the answer goes on below. The
  // earlier period wins if both are there.
  if (earlier ?? parts.length) return { text: `${compare(earlier ? [said.days[0], earlier].map(sumOn) : parts, said)}。`, suggestions }
  // In "平均每月" the period is the unit to divide by, not the time to look at, so days stays at
  // usual, which "平均" has already opened to the whole history.
  const isMean = /平均/.test(said.about) && UNITS[said.days.at(0)?.name ?? '']
  // The limit is lifted before adding up: purchases of 150 and 100 each miss "超过两百", but together
  // they pass it. With "笔" or "次" it is a question about single purchases and goes on to the
  // clauses.
  if (said.limit && said.wants.yesNo && !/[笔单次回]/.test(said.about)) return { text: `${tellLimit(chosenOn({ ...said, limit: undefined }, said.days.at(0) ?? usual), said.limit)}。`, suggestions }
  let days = isMean ? usual : said.days.at(0) ?? usual
  const told = clauses.flatMap(clause => {
    if (clause.days.length > 1 && /一共|总共|加起来/.test(clause.about)) return tellTogether(clause.days.map(sumOn))
    // "我十一月花了多少，比十月多吗"
    const sides = clause.days.length > 1 ? clause.days : clause.wants.comparison && clause.days.length && days.from ? [days, clause.days[0]] : []
    if (sides.length) return compare(sides.map(sumOn), clause)
    // The whole is taken from all shops and without the limit, but over the same days; otherwise
    // the part would be measured against itself.
    if (/几成|占|百分之/.test(clause.about)) return tellShare(chosenOn(clause, days), spentBy(asker).filter(row => isMeant(rows, { ...said, limit: undefined }, days, row)))
    // A clause without days keeps those of the clause before. This stands after the comparison,
    // which still needs the earlier period as its first side.
    if (!isMean) days = clause.days.at(0) ?? days
    if (/省了|[减优]惠?了多少/.test(clause.about)) return tellSaved(chosenOn(clause, days))
    const sort = clause.wants.yesNo && sortIn(rows.sorts, clause)
    // The clause's wording is left out, or its sort would filter the rows first and tellWhether
    // would find no others to count.
    if (sort) return tellWhether(chosenOn({ ...clause, about: '' }, days), sort)
    const told = tellClause(rows, chosenOn(clause, days), clause) ?? []
    // Set after the clause is told, so it serves the clauses that follow.
    carried = sortIn(rows.sorts, { about: clause.about }) ?? carried
    return told
  })
  // Read after the loop, so it has the days and the sort that the last clauses left behind. It is
  // told when no clause gave a sentence.
  const whole = chosenOn(said, days)
  // A repeated sentence is told once. One that is merely contained in an earlier sentence goes
  // too, but not if a later clause names days of its own, where a like figure may be a separate
  // answer.
  const text = told.length ? `${told.filter((one, at) => !told.slice(0, at).some(before => before === one || clauses.every(({ days }, index) => !index || !days.length) && before.includes(one))).join('。')}。` : whole.found.length ? `${whole.called}你花了${whole.found.length}次，一共${yuan(sumOf(whole))}。` : `${whole.called}没有查到消费。只有在这个App里付的、到店核销的才会记下来。`
  return { text: laidOut(`${advice ?? ''}${text}`), suggestions }
}

/** "有没有超过两百" asks of all of it together. */
function tellLimit(chosen: Chosen<Spent>, { number, isBelow }: Limit): string {
  // The limit is in yuan and the sum in fen. For "超过两百", 25000 < 20000 is false and so is isBelow;
  // the two agree, which means yes.
  const sum = sumOf(chosen)
  return `${isBelow === sum < number * 100 ? '是的' : '没有'}，${chosen.called}花了${yuan(sum)}`
}

const tellSaved = ({ found, called }: Chosen<Spent>) => {
  const saved = found.filter(({ discount }) => discount)
  return saved.length ? `${called}用券省了${yuan(saved.reduce((sum, { discount }) => sum + discount, 0))}：${saved.map(({ at, saved: [how] }) => `${dateWords(at)}${how}`).join('，')}` : `${called}没用过券，没有省钱`
}

const tellTogether = (parts: { name: string; sum: number }[]) => `${yuan(parts.reduce((all, { sum }) => all + sum, 0))}：${parts.map(({ name, sum }) => `${name}${yuan(sum)}`).join('，')}`

/** "推拿占了几成" */
const tellShare = (part: Chosen<Spent>, all: Spent[]) => {
  const [own, whole] = [sumOf(part), all.reduce((sum, { amount }) => sum + amount, 0)]
  // Nothing spent would make this 0 / 0, so it is told in words. 3000 of 12000 gives 25%.
  return whole ? `${Math.round(own / whole * 100)}%：${part.called}${yuan(own)}，一共${yuan(whole)}` : `${part.called}没有花钱`
}

/** "是不是都刷的卡" */
function tellWhether({ found, called }: Chosen<Spent>, { is, called: sort }: Sort<Spent>): string {
  const [such, others] = [found.filter(is).length, found.filter(row => !is(row)).length]
  // Has to come first: with no rows there are no others either, and the line below would say yes.
  if (!found.length) return `${called}没有花钱`
  return others ? such ? `不都是，${found.length}次里${such}次是${sort}` : `没有${sort}` : `是，${found.length > 1 ? `${found.length}次都` : ''}是${sort}`
}

const MOST = 5

/** "上次那家店叫什么" */
function tellWhere(asker: Own, { at, shopId }: Spent, bought: Spent[]): Answer {
  const { store } = asker
  const shop = store.find(shops, shopId)!
  // The Set keeps the order of first sight, so the shops visited last lead. The one just told is
  // taken out before the cut, leaving room for five others.
  const others = [...new Set(bought.map(({ shopId }) => shopId))].filter(id => id !== shopId).slice(0, MOST).map(id => shopCalled(store, id))
  return { text: `最近一次是${dayOf(at)}去的${reach(shop, asker)}。${others.length ? `你还去过${others.join('、')}。` : ''}`, suggestions: [...callShops([shop]), myFootprints] }
}
