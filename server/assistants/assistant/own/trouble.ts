/** Something went wrong with what they bought, or they left something behind: whom to call. */
import type { Shop } from '../../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { footprints } from '../../../sales/footprints/tables'
import { payments } from '../../../sales/payments/tables'
import { money } from '../../records/measure'
import type { Telling } from '../abilities/telling'
import type { Asker } from '../asker'
import { answering } from '../find/answering'
import { linesFor } from '../find/lines'
import { questionOf } from '../hear/question'
import type { Answer } from '../reply'
import { myFootprints, myOrders } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import { callShops, dateText, isKnown, reach, shopName, shopsIn } from './shops'

/** Where they were, the latest first: it is mostly about that. */
const visited = (asker: Asker): Shop[] => isKnown(asker)
  ? asker.store.all(footprints, { memberId: asker.member.id }, { order: '-lastAt' }).flatMap(({ shopId }) => asker.town.shops.find(({ id }) => id === shopId) ?? [])
  : []

/** The shop that they speak of: those where they were come first. */
function shopMeant(asker: Asker, text: string): Shop | undefined {
  const [named] = isKnown(asker) ? shopsIn(asker, () => visited(asker).map(({ id }) => id))(text) : []
  return named && asker.town.shops.find(({ id }) => id === named.rows[0])
}

/** What shops promise whoever isn't content. */
const PROMISE = /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/
function promiseOf(asker: Asker, shop: Shop, question: string): string {
  const promises = linesFor(shop, asker).filter(({ text }) => PROMISE.test(text))
  const [promise] = [answering(promises, questionOf(question)), ...promises].filter(line => line !== undefined)
  return promise ? `店里写着“${promise.text}”。` : ''
}

/** The shop that it is about, with what it promises itself. */
function withPhone(asker: Asker, question: string, text: string): Answer {
  const shop = shopMeant(asker, question)
  const whom = shop ? `${reach(shop, asker)}。${promiseOf(asker, shop, question)}` : '是哪家店？说出店名，我把电话给你。'
  return { text: `${text}\n${whom}`, suggestions: [...callShops([shop]), myOrders] }
}

/** What is always said, and whom to call. */
export const onShop = (text: string): Telling => (asker, question) => withPhone(asker, question.text, text)

const SOON = 30

/** The same sum twice on one day at one shop: then they see at once that they are right. */
export const paidTwice = (text: string): Telling => (asker, { text: question }) => {
  if (!isKnown(asker)) return withPhone(asker, question, text)
  const since = dayAfter(dayOf(), -SOON)
  const paid = asker.store.all(payments, { memberId: asker.member.id, state: 'success' })
    .map(({ shopId, amount, paidAt }) => ({ shopId, amount, day: paidAt ? dayOf(paidAt) : '' })).filter(({ day }) => day >= since)
  const twice = paid.find((one, at) => paid.slice(at + 1).some(({ shopId, amount, day }) => shopId === one.shopId && amount === one.amount && day === one.day))
  const found = twice
    ? `我看到了：${dateText(twice.day)}在${shopName(asker, twice.shopId)}有两笔${money(twice.amount)}。`
    : `近${SOON}天的交易记录里，没有同一天付给同一家的两笔一样的钱。`
  return withPhone(asker, question, found + text)
}

/** "耳机掉在奶茶店了" speaks of the shop behind 在, not of the one that sells earphones. */
export const leftBehind: Telling = (asker, { words }) => {
  const shop = shopMeant(asker, /[落忘丢掉放留存摘].{0,3}在(.+)/.exec(words)?.[1] ?? words)
  return {
    text: `我不能替你去问，赶快打个电话，请店里先收着：${shop ? reach(shop, asker) : '说出店名我就给你电话'}。也可以看看社区里有没有人捡到；证件和值钱的东西，再去派出所问一声。`,
    suggestions: [...callShops([shop]), asks('有人捡到东西吗'), myFootprints],
  }
}

/** The shops that they may speak of are a tap away. */
export const review = (text: string): Telling => (asker, { text: question }) => {
  const shop = shopMeant(asker, question)
  const shops = shop ? [shop] : visited(asker).slice(0, 3)
  return { text, suggestions: shops.map(({ id, name, logo }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}&business_logo=${encodeURIComponent(logo)}`)) }
}
