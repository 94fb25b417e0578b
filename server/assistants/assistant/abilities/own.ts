/** What a resident asks of their own things: orders, coupons, cards and money. */
import { maskPhone } from '../../../../src/shared/format'
import { members } from '../../../identity/accounts/tables'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { type Asked, askedOf } from '../own/asked'
import { cardMatters, joining, tellCards, tellCardsOnSale, tellRecharge } from '../own/cards'
import { tellCart } from '../own/cart'
import { couponMatters, tellCoupons } from '../own/coupons'
import { tellFollows } from '../own/follows'
import { purse, score, tellBalance, tellPoints } from '../own/money'
import { changeOrder, changing, REMARK, standing, tellOrders, tellRemark } from '../own/orders'
import { tellMyPosts } from '../own/posts'
import type { Own } from '../own/shops'
import { bill, tellSpending } from '../own/spending'
import { tellTalks } from '../own/talks'
import { adviceOn, findLeftBehind, makeGood, opinions, troubles, writeReview } from '../own/trouble'
import { myOrders, toLogin } from '../tell/pages'
import { opens } from '../tell/suggestions'
import type { Ability, Question, Rather } from './ability'
import { ways } from './ways'

/** Asks after somebody else's money or bookings. */
const ANOTHERS = /查[^ ]{0,4}我?(?:妈|爸|爱人|儿子|女儿|朋友|同事|婆婆|邻居)[^ ]{0,8}(?:花|买|订|卡|券|余额|消费)|^我?(?:妈|爸|爱人|老公|老婆|儿子|女儿|朋友|同事|婆婆|邻居)[^ ]{0,8}(?:花|买|订)了(?:多少|什么|几)/

/** "阿岚买过什么" */
const SOMEBODY = /^([^ 我你您]{2,8}?)(?:最近|昨天|上[周次]|一共)?(?:买|花|点|订|约|领|消费)[了过]/
function isOfAnother({ store, member }: Own, words: string): boolean {
  const name = SOMEBODY.exec(words)?.[1]
  return ANOTHERS.test(words) || name !== undefined && name !== member.nickname && store.has(members, { nickname: name })
}

const isKnown = (asker: Asker): asker is Own => asker.member !== undefined && !asker.member.guestDevice

/** Guests have nothing of their own yet; what can be said without their records they hear all the same. */
const own = (answer: (asker: Own, asked: Asked) => Answer, rows: Rather[] = [], advise?: (question: Question) => string): Ability => ({
  rows,
  answer(asker, question) {
    if (isKnown(asker)) {
      const told = answer(asker, askedOf(asker, question))
      return isOfAnother(asker, question.words) ? { ...told, text: `别人的记录我不能查。你自己的：\n${told.text}` } : told
    }
    return { text: `${advise?.(question) ?? ''}登录以后，你的订单、券、会员卡和余额我都能帮你查。`, suggestions: [toLogin] }
  },
})

export const ownThings = {
  orders: own(tellOrders, standing),
  cancel: own(changeOrder, changing),
  remarks: own(tellRemark, [], () => REMARK),
  refund: own(makeGood, troubles, adviceOn),
  coupons: own(tellCoupons, couponMatters),
  cards: own(tellCards, cardMatters),
  joinClub: { answer: tellCardsOnSale, rows: joining } satisfies Ability,
  recharge: own(tellRecharge),
  balance: own(tellBalance, purse),
  points: own(tellPoints, score),
  spending: own(tellSpending, bill),
  leftBehind: own(findLeftBehind, [], () => '赶快打电话，请店里先收着：说出店名，我把电话给你。'),
  reviewing: own(writeReview, opinions),
}

/** What their records hold is told first; else how it is done. */
const orHow = (tell: (asker: Own, question: Question) => Answer | undefined, way: Ability): Ability =>
  ({ ...way, answer: (asker, question) => (isKnown(asker) ? tell(asker, question) : undefined) ?? way.answer(asker, question) })

const ASKS_PHONE = /是(?:多少|什么|哪)|我(?:有没有|是不是)?绑[^ ]*(?:没有?|吗|号)$/
const tellPhone = ({ member: { phone } }: Own, { words }: Question): Answer | undefined =>
  ASKS_PHONE.test(words) ? { text: phone ? `你绑定的手机号是${maskPhone(phone)}。` : '你还没有绑定手机号。', suggestions: [opens('手机认证', '/pages/my/bind-phone')] } : undefined

/** As the page for paying says it. */
const paidAtShop: Answer = { text: '这里还不能在App里付款：到店直接付给店家，怎么付当面说好，预约和券照常可用。', suggestions: [myOrders] }

export const ownWays = {
  paying: { ...ways.paying, answer: (asker, question) => asker.cantPay ? paidAtShop : ways.paying.answer(asker, question) } satisfies Ability,
  cart: orHow(tellCart, ways.cart),
  chats: orHow(tellTalks, ways.chats),
  phone: orHow(tellPhone, ways.phone),
  following: orHow(tellFollows, ways.following),
  posting: orHow(tellMyPosts, ways.posting),
  unposting: orHow(tellMyPosts, ways.unposting),
}
