/** A resident's pocket money and their points. */
import { gt } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { balanceOf, walletOf } from '../../../billing/money/ledger'
import { moves } from '../../../billing/money/tables'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import { growthOf, levels } from '../../../loyalty/resident-center/growth'
import { payments } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { myProfile } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import type { Asked } from './asked'
import { dateWords } from './rows'
import { type Own, shopCalled } from './shops'

export const purse: Rather[] = [
  [/别的?店|别家|其他店/, '充值的钱能不能转到别的店', '不能：充在哪家店的卡里，就只能在哪家店用。领到的红包在零钱里，哪家店都能抵。'],
  [/领不[了到]|不能领|太远|范围/, '我的红包怎么领不了', '红包要人在店附近才能领，一般十公里以内，走近了再打开；每人只能领一次，领完了也没有了。'],
  [/(?:会不会|多久|几天|不用)[^ ]*过期|过期[吗不]/, '红包领了多久不用会过期', '领到的红包进了零钱，不会过期。'],
  [/工[钱资]|货款|佣金|挣|做完了钱|干了.{0,6}活|卖.{0,4}的?钱|客人付|收益/, '我做完了钱什么时候到', '零钱里只有领到的红包。干活的工钱由请你的人付；合伙人的收益、店里的货款，在各自的中心里看。'],
  [/提现|提线|提[出取到]|取[出现]|拿出来|到微信|到账要|银行卡|手[续序]费|最[低少]提|退出来|到卡/, '余额怎么提现', '零钱不能提现，也转不到微信和银行卡，只能在店里付款时抵扣。'],
  [/转给|转[钱点]|给我?(?:妈|爸|妹|弟|女儿|儿子|孙子|爱人|邻居|楼里|同学)|发[个的]?红包|群里|可以送|[给发].{0,4}红包|红包.{0,3}[发送]给|没人领/, '余额能不能转给别人', '居民之间不能转账，也不能发红包，想给家里人就用微信。'],
  [/充了?.{0,3}[\d百]|充的|充了|充值|冲了/, '我儿子给我充的钱在哪里看', '零钱不能充值，充进去的钱在店里的会员卡上，问我“会员卡余额”就能看到；充的话费、别的软件里的，要到那里看。'],
  [/冻结|星号/, '钱包里面那个“冻结”是啥意思', '零钱不会冻结，也不会显示成星号；那是微信或别的软件里的。'],
  [/怎么[用花]|能干|能用来|用不掉|抵/, '余额怎么用', '付款时扫了店家的码，打开“使用零钱抵扣”，填上想抵多少，哪家店都能用，几分钱也行。'],
  [/过期|没了|去哪|没看到|没收到|没到|点不开|没反应|点了没|补给/, '我的红包去哪了', '点开并领到的都在零钱里；下面没有的，是已经被领完或者过期了，补不了。'],
  [/安全|跑路|倒闭/, '你们倒闭了我的钱怎么办', '零钱都是店家发的红包，你自己没往里放过钱；早点去店里用掉最划算。'],
  [/才[\d一二三几]|只有|比我|太少|打发/, '红包怎么只有两块钱', '红包有大有小，是发红包的店家定的。'],
]

const CLAIMED = /红包[^ ]*领[了过到]?(?:几|多少|哪)|领[了过到](?:几|多少|哪)[^ ]*红包/

/** Each that they claimed or were sent. */
function tellPackets({ store, member }: Own): Answer {
  const all = store.all(moves, [{ purse: 'member', ownerId: member.id, reason: 'redpacket' }, gt(moves.amount, 0)], { order: '-id' })
  const told = all.slice(0, 4).map(({ note, amount }) => `${note}${inYuan(amount)}元`).join('、')
  return {
    text: all.length ? `${all.length}个，一共${inYuan(all.reduce((sum, { amount }) => sum + amount, 0) as Fen)}元：${told}${all.length > 4 ? '等' : ''}。零钱里现在有${inYuan(balanceOf(store, walletOf('member', member.id)))}元。` : '你还没有领过红包。',
    suggestions: [opens('余额明细', '/pages/my/balance-detail'), asks('今天有红包吗')],
  }
}

/** The balance, and what last moved it. */
export function tellBalance(asker: Own, { said: { about }, rather }: Asked): Answer {
  if (CLAIMED.test(about)) return tellPackets(asker)
  const { store, member } = asker
  const used = /抵[了掉过](?:多少|几)|[用花][在到了]?哪|[在哪][^ ]{0,3}用[了掉的]/.test(about) ? store.all(payments, [{ memberId: member.id, state: 'success' }, gt(payments.fromBalance, 0)], { order: '-paidAt' }) : []
  if (used.length) return { text: `${used.length > 1 ? `一共${inYuan(used.reduce((sum, { fromBalance }) => sum + fromBalance, 0) as Fen)}元：` : ''}${used.slice(0, 3).map(({ paidAt, shopId, fromBalance }) => `${dateWords(paidAt!)}在${shopCalled(store, shopId)}，付款时抵了${inYuan(fromBalance)}元`).join('；')}。`, suggestions: [opens('余额明细', '/pages/my/balance-detail')] }
  const last = store.all(moves, { purse: 'member', ownerId: member.id }, { order: '-id', limit: 2 })
    .map(({ at, amount }) => `${dateWords(at)}${amount > 0 ? `领到${inYuan(amount)}元` : `付款抵掉${inYuan(-amount as typeof amount)}元`}`)
  const advice = rather(purse)?.text
  const balance = `你现在有${inYuan(balanceOf(store, walletOf('member', member.id)))}元零钱${last.length ? `，最近${last.join('，')}` : ''}。`
  return {
    text: advice ? advice + balance : `${balance}领到的红包都在里面，在店里付款时可以直接抵扣，不能提现。`,
    suggestions: [opens('余额明细', '/pages/my/balance-detail'), asks('今天有红包吗')],
  }
}

export const score: Rather[] = [
  [/签到|补签/, '今天的签到忘了,能补吗', 'App里没有签到，也没有签到的奖励。'],
  [/换|兑|抵|商城|干嘛|有什么用|怎么用|能用|寄/, '积分有什么用', '积分只算等级，不能换东西，也不能抵钱。要是店里自己送的积分，问店家能换什么。'],
  [/过期|清零|有效期|少了/, '积分会过期吗', '积分不会过期，也不会清零：照你消费、发帖和评价算出来的，删掉的帖子就不算了。'],
  [/没(?:有)?(?:给|加|增|返|涨|变)|补个|现金/, '我给了五星怎么没返积分呢', '在App里付的、到店核销的才算，付现金的补不上；评价要审核过才加分。'],
]

const RISE = /升|还差|还要|还得|差多少|下一级/
const REACHED = new RegExp(`(?:上|过|够|满|到|超过?)了?(${NUMBER})`)

/** Whether it is as many as they say, how far the next level is, or all of it. */
export function tellPoints({ store, member }: Own, { said: { about, wants }, rather }: Asked): Answer {
  const { points, current, next } = growthOf(store, member.id).level
  const goal = levels.find(({ name }) => about.includes(name) && name !== current.name) ?? levels.find(({ name }) => name === next?.name)
  const least = wants.yesNo && numberOf(REACHED.exec(about)?.[1] ?? '0')
  const missing = (goal?.from ?? 0) - points
  const first = least ? `${points >= least ? '有了' : `没有，还差${least - points}分`}，` : RISE.test(about) && goal ? missing > 0 ? `还差${missing}分，消费1元得1分，大约再花${missing}元就升为${goal.name}。` : `你早就过了${goal.name}。` : ''
  return {
    text: `${rather(score)?.text ?? ''}${first}你有${points}积分，等级是${current.name}${next && !first.includes(next.name) ? `，再得${levels.find(({ name }) => name === next.name)!.from - points}分升为${next.name}` : ''}。消费1元得1分，发帖得5分，写评价得10分。`,
    suggestions: [myProfile],
  }
}

/** What they can pay with: their wallet, or the cards of one shop. */
export function moneyHeld({ store, member }: Asker, shopId?: ShopId): Fen | undefined {
  if (!member || member.guestDevice) return undefined
  if (!shopId) return balanceOf(store, walletOf('member', member.id))
  const held = store.all(cards, { memberId: member.id, shopId, kind: 1 }).filter(card => standingOf(card).status === 1)
  return held.length ? held.reduce((sum, { balance }) => sum + balance, 0) as Fen : undefined
}
