/** On what a question of the takings may turn, and no record has. */
import { isNotNull } from 'drizzle-orm'
import { orders } from '../../sales/orders/tables'
import type { Question } from './question'
import { servedBy } from './tables/whose'

const BY_DAY = '说个日期，比如“12号收了多少”，我就能查。'
const BY_WHOM = 'App里只记客人预约时选了哪位师傅，别的单是谁做的不知道。'
/** Whose bookings are noted is known by the tables: "陈师傅今天有没有人约". */
const isNoted = ({ store, shop, words }: Question) => servedBy({ store, shop }, words).length > 0 && store.has(orders, [{ shopId: shop.id }, isNotNull(orders.technicianId)])

/** Whatever day they name. */
const always: [said: RegExp, told: string][] = [
  [/^(?!.*(?:微信|支付宝)).*现[金钱].{0,4}(?:多少|几)/, '现金App里不记，只有扫码付的。'],
  [/^(?!.*退[单订]).*(?:退款|退了?(?:多少|.{0,3}钱))/, '退款不经过App，退了多少要看微信支付的账单。'],
  [/(?:师傅|技师)(?!.*[几些][个位]?(?:师傅|技师)$).{0,8}(?:最|[做按点约忙闲接]|业绩|生意)|(?:[点约]的?|是)(?:哪[个位]|谁)的?(?:师傅|技师)|被[点约]得?的?最|几个钟|上[几多]少?个?钟/, BY_WHOM],
]
const unknown: [said: RegExp, told: string][] = [
  [/下雨|雨天|落雨|下雪|天气|天[太一]?[冷热]|降温/, `哪天下雨、哪天冷，App没有记，分不出来。${BY_DAY}`],
  [/(?:活动|促销|会员日|团购).{0,3}(?:那天|那几天|时候|期间|[以之]?后)|(?:涨价|降价|装修|发券|搬家|换.{1,4}|上新)(?:了)?[以之]后/, `那是哪几天，App没有记。${BY_DAY}`],
  [/进价|进货(?:价|多少)/, '进价App里没有记。'],
  [/(?:多大|什么)年[纪龄]|岁数|(?:年轻人|老年?人|学生|小孩|孩子|[男女](?:的|客人?|生)|情侣|上班族).{0,3}[多少]/, '客人的年龄、性别和职业App不记，分不出来。'],
  [/(?:坐|等|待|排队?)(?:了|要)?多久|翻.{0,3}台/, '客人坐多久、等多久，App没有记。'],
]

/** A day that they name can be looked up all the same; what is to come is only guessed. */
export function unknownIn(asked: Question): string | undefined {
  const { said: { days, wants }, words } = asked
  const surely = always.find(([said, told]) => said.test(words) && !(told === BY_WHOM && isNoted(asked)))
  if (surely) return surely[1]
  const isOfDays = wants.comparison && days.length > 0 || days.some(({ from, to }) => from === to)
  return isOfDays || /备|要|能卖|会(?!员)/.test(words) ? undefined : unknown.find(([said]) => said.test(words))?.[1]
}
