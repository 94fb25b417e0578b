/** Whether somebody's money came. */
import type { MemberId } from '../../../src/types/numbers'
import { clockOf, dayAfter, dayOf, HOUR } from '../../core/town-time'
import { receivedOf } from '../../sales/payments/settle'
import { type Payment, payments } from '../../sales/payments/tables'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { periodIn, periodsIn } from '../../tools/hearing/period'
import { type Abilities, type Asked, during, money } from './ability'
import { nameOf } from './named'
import { inDigits } from './sums'
import { dayText } from './takings/days'
import { isThere } from './wanted'

const FEW = 4

export const customerOf = ({ store }: Asked, { memberId }: { memberId?: MemberId | null }) => memberId ? nameOf(store, { memberId }) : '客人'

/** "一百二那笔", "付了28块五": the sum of a payment, in yuan. */
function sumIn(question: string): number | undefined {
  const counted = new RegExp(`第?${NUMBER}(?=个?[点月日号个次遍回单笔桌分天位下早])|万一|一[样直起定]`, 'g')
  const sums = (inDigits(question).replace(/\d{1,2}:\d\d/g, '').replace(counted, ' ').match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)
  return sums.find(sum => sum > 1)
}

/** Whether somebody's money came: by its sum, twice from the same, or the last ones. */
function tellPaid(asked: Asked): string {
  const { store, shop: { id: shopId }, question } = asked
  const sum = sumIn(question)
  // Who looks for a sum may not know the day.
  const { name, from, to } = sum && !periodsIn(question).length ? { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() } : periodIn(question, { usual: '今天', opened: '' })
  const found = store.all(payments, [{ shopId, state: 'success' }, during(payments.paidAt, { from, to })], { order: '-paidAt' })
  const tell = (payment: Payment) => `${from === to ? '' : dayText(dayOf(payment.paidAt))}${clockOf(payment.paidAt)} ${customerOf(asked, payment)}付了${money(receivedOf(payment))}`
  const list = (some: Payment[]) => some.slice(0, FEW).map(tell).join('；')
  if (/[两2二][次遍回]|重复|付重|多[付收扣扫]/.test(question)) {
    const twice = found.filter((payment, index) => found.slice(index + 1).some(other => other.memberId && other.memberId === payment.memberId && other.amount === payment.amount && Date.parse(payment.paidAt!) - Date.parse(other.paidAt!) < HOUR))
    return twice.length ? `${name}有人一小时内付了两笔一样的：${list(twice)}。核对后用微信把多的转还给他。`
      : `${name}的${found.length}笔收款里，没有同一个人连着付两笔一样的。请客人翻微信账单，看付给本店的有几笔；真多付了，用微信转还给他。`
  }
  if (sum) {
    const same = found.filter(payment => receivedOf(payment) === Math.round(sum * 100))
    return same.length ? `${isThere(question, 1)}${name}收到${same.length}笔${sum}元的：${list(same)}。` : `${name}没有收到${sum}元的。请客人看微信账单，是不是显示“支付成功”、收款方是不是本店。`
  }
  if (/失败|不成功|没付[成钱]|处理中|没到的/.test(question)) {
    const failed = store.count(payments, [{ shopId, state: ['pending', 'fail'] }, during(payments.createdAt, { from, to })])
    return `${isThere(question, failed)}${name}没付成的有${failed}笔，付成的有${found.length}笔。没付成的请客人再付一次。`
  }
  if (!found.length) return `${name}还没有收到付款。`
  if (/第一|最早|头一|开[始张]|才有/.test(question)) return `${name}第一笔：${tell(found.at(-1)!)}。`
  if (/最后|最近一|上一笔/.test(question)) return `${name}最后一笔：${tell(found[0])}。`
  return `${name}最近的收款：${list(found)}。没列出来的就是没付成，请客人看微信账单。`
}

export const paid = {
  paid: {
    answer: tellPaid,
  },
} satisfies Abilities
