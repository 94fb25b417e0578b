/** Something went wrong with what they bought, or they left something behind: whom to call. */
import { type Shop, shops } from '../../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { footprints } from '../../../sales/footprints/tables'
import { payments } from '../../../sales/payments/tables'
import { money } from '../../records/measure'
import type { Question, Telling } from '../abilities/ability'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { answering } from '../find/answering'
import { linesFor } from '../find/lines'
import { questionOf } from '../hear/question'
import { myFootprints, myOrders } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import { callShops, dateText, isKnown, type Own, reach, shopName, shopsIn } from './shops'

/** The shop that they speak of: those where they bought come first. */
function shopMeant(asker: Own, text: string): Shop | undefined {
  const been = () => asker.store.all(footprints, { memberId: asker.member.id }).map(({ shopId }) => shopId)
  const [named] = shopsIn(asker, been)(text)
  return named && asker.town.shops.find(({ id }) => id === named.rows[0])
}

/** What shops promise whoever isn't content. */
const PROMISE = /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/
function promiseOf(asker: Asker, shop: Shop, question: string): string | undefined {
  const lines = linesFor(shop, asker)
  return answering(lines, questionOf(question))?.text ?? lines.map(({ text }) => text).find(line => PROMISE.test(line))
}

const withPhone = (asker: Asker, { text: question }: Question, text: string): Answer => {
  const shop = isKnown(asker) ? shopMeant(asker, question) : undefined
  const promise = shop && promiseOf(asker, shop, question)
  const whom = shop ? `${reach(shop, asker)}。${promise ? `店里写着“${promise}”。` : ''}` : '是哪家店？说出店名，我把电话给你。'
  return { text: `${text}\n${whom}`, suggestions: [...callShops([shop]), myOrders] }
}

/** What is always said, and the shop that it is about, with what it promises itself. */
export const onShop = (text: string): Telling => (asker, question) => withPhone(asker, question, text)

const SOON = 30

/** The same sum twice on one day at one shop: then they see at once that they are right. */
export const paidTwice = (text: string): Telling => (asker, question) => {
  if (!isKnown(asker)) return withPhone(asker, question, text)
  const paid = asker.store.all(payments, { memberId: asker.member.id, state: 'success' }).filter(({ paidAt }) => paidAt && dayOf(paidAt) >= dayAfter(dayOf(), -SOON))
  const twice = paid.find((one, at) => paid.some((other, index) => index > at && other.shopId === one.shopId && other.amount === one.amount && dayOf(other.paidAt!) === dayOf(one.paidAt!)))
  return withPhone(asker, question, `${twice ? `我看到了：${dateText(twice.paidAt!)}在${shopName(asker, twice.shopId)}有两笔${money(twice.amount)}。` : `近${SOON}天的交易记录里，没有同一天付给同一家的两笔一样的钱。`}${text}`)
}

/** Where they were last: it is mostly about that. */
const lastShops = ({ store, member }: Own, count: number) =>
  store.all(footprints, { memberId: member.id }, { order: '-lastAt', limit: count }).flatMap(({ shopId, lastAt }) => { const shop = store.find(shops, shopId); return shop ? [{ shop, lastAt }] : [] })

/** "耳机掉在奶茶店了" speaks of the shop behind 在, not of the one that sells earphones. */
const PLACE = /(?:[落忘丢掉放留存摘]|是不是|可能).{0,3}在(.+)|在(.+?)(?:[吃洗喝做剪玩按]|[落忘丢掉])/

export const leftBehind: Telling = (asker, { words }) => {
  if (!isKnown(asker)) return { text: '赶快打电话，请店里先收着：说出店名，我把电话给你。', suggestions: [] }
  const place = PLACE.exec(words)
  const shop = shopMeant(asker, place ? place[1] ?? place[2] : words.replace(/.*(?=去|到)/, ''))
  const last = shop ? [] : lastShops(asker, 2)
  const where = shop ? `${reach(shop, asker)}。` : `说出店名我就给你电话。${last.length ? `你最近去过${last.map(({ shop: { name, phone }, lastAt }) => `${name}（${dateText(lastAt)}${phone ? `，${phone}` : ''}）`).join('、')}。` : ''}`
  return { text: `我不能替你去问，赶快打个电话，请店里先收着：${where}也可以看看社区里有没有人捡到；证件和值钱的东西，再去派出所问一声。`, suggestions: [...callShops(shop ? [shop] : last.map(({ shop }) => shop)), asks('有人捡到东西吗'), myFootprints] }
}

/** The shops that they may speak of are a tap away. */
export const review = (text: string): Telling => (asker, { text: question }) => {
  const shop = isKnown(asker) ? shopMeant(asker, question) : undefined
  const visited = shop ? [shop] : isKnown(asker) ? lastShops(asker, 3).map(({ shop }) => shop) : []
  return { text, suggestions: visited.map(({ id, name }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}`)) }
}
