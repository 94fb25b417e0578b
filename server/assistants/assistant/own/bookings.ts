/** What one may ask of a booking that waits: when it is, where, for how much, by which code. */
import { whenText } from '../../../sales/orders/in-words'
import type { Order } from '../../../sales/orders/tables'
import type { Said } from '../../../tools/hearing/said'
import { yuan } from './rows'

const facets: [said: RegExp, tell: (order: Order) => string | undefined][] = [
  [/替我|别人[^ ]{0,3}去|叫[^ ]{1,4}去/, () => '可以叫别人去，把核销码给他就行'],
  [/确认|约上了|成功了/, () => '约上了，在店家的单子里'],
  [/几个人来|派几个|谁来/, () => '派谁来、来几个人由店家安排'],
  [/几点|几号|几时|哪一?天|什么时[候间]|星期几|周几/, order => whenText(order) || '时间还没定'],
  [/地址|(?:来|去|到|送到?)哪里|哪个?小区|几[栋楼]/, ({ address }) => address ? `地址填的是${address.replace(/^.*?[市县](?=.*区)/, '')}` : '不上门，要你去店里'],
  [/[付给交]过?了?钱|付款|付过|付了|先付|要不要付/, () => '还没付钱，做完、拿到了再付'],
  [/多少钱|什么价|几块/, ({ total, discount = 0 }) => total ? `一共${yuan(total - discount)}` : '价钱没有记'],
  [/核销码|预约码|验证码|什么码/, ({ verifyCode }) => `核销码${verifyCode}`],
  [/(?<!来的?是?)几个人(?!来)|几位|人数/, ({ people }) => people ? `订的是${people}个人` : '人数没有填'],
  [/备注/, ({ remark }) => remark ? `备注写的是“${remark}”` : '没写备注'],
  [/电话[留填写]|留的.{0,3}电话/, ({ phone }) => phone ? `留的电话是${phone}` : '没留电话'],
]

/** The first words are what was asked; nothing where none of it was. */
export function tellBooking(order: Order, clauses: Said[]): string {
  const told = clauses.flatMap(({ about }) => facets.filter(([said]) => said.test(about)).flatMap(([, tell]) => tell(order) ?? []))
  return told.length ? `${[...new Set(told)].join('，')}。` : ''
}
