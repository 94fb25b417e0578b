/** What a restore makes the town forget: payments that its operator would make a second time, and what they had decided. It stands in the former town, and not in the backup. */
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import type { Fen } from '../../src/types/numbers'
import { inYuan, yuanWords } from '../billing/money/amounts'
import { compareFiles } from '../core/store/database'
import { Locker } from '../core/store/locker'
import { oneLine } from '../core/text'
import { clockOf, dayOf } from '../core/town-time'
import { isSameTown } from '../identity/accounts/secret'
import { hasRun, madeAt, type Restored, TO_DO, wentOnFrom } from './backups'
import { decisions } from './lost-decisions'

/** A word of a command. People have typed it, and the terminal would obey some of its signs. */
const quoted = (word: string) => /^[\p{L}\p{N}.:-]+$/u.test(word) ? word : `'${oneLine(word).replaceAll('\'', '\'\\\'\'')}'`

interface Noted { at: string | null; who: string; command: string; amount?: Fen; holder?: string; bank?: string; account?: string; reason?: string }

/** What the operator had noted, by the command that notes it again. */
const noted = [`
  select at, (select name from shops where id = ownerId) as who, iif(purse = 'shop', 'pay-shop ', 'pay-redpackets ') || ownerId as command, -amount as amount
  from main.moves where (purse = 'shop' and reason = 'settlement' or purse = 'redpackets' and reason = 'withdraw') and id > (select coalesce(max(id), 0) from kept.moves)`, `
  select coalesce(was.paidAt, (select max(at) from moves where moves.reason = 'withdrawal' and referenceId = was.id)) as at, owners.name as who,
    iif(known.id, 'payout ' || was.id || iif(was.state = 'paid', ' paid', ' refuse'), 'pay-employee ' || was.ownerKind || ':' || phone) as command,
    iif(known.id, null, was.amount) as amount, iif(known.id, null, was.holder) as holder, iif(known.id, null, was.bank) as bank, iif(known.id, null, was.account) as account,
    iif(was.state = 'rejected', was.reason, null) as reason
  from main.withdrawals as was left join kept.withdrawals as known on known.id = was.id
    join (select 'partner' as kind, id, name, phone from partners union all select 'employee', id, name, phone from employees) as owners on kind = was.ownerKind and owners.id = was.ownerId
  where was.state = 'paid' and known.state is not 'paid' or was.state = 'rejected' and known.state <> 'rejected'`, `
  select coalesce(was.refundedAt, was.paidAt) as at, shops.name as who, iif(was.state = 'success', 'plan ' || was.shopId || ' ' || was.name, 'refund-plan ' || was.shopId) as command
  from main.operatorOrders as was left join kept.operatorOrders as known on known.id = was.id join shops on shops.id = was.shopId
  where was.item = 'plan' and (was.state = 'success' and known.id is null or was.state = 'refunded' and known.state = 'success')`]

interface Called { name: string; phone: string }

/** Whoever applied since is unknown to the backup, also where they were approved. */
const applied = Object.entries({ entryApplications: 'name, contactPhone as phone', paymentApplications: 'storeName, contactPhone', partnerApplications: 'name, phone' })
  .map(([table, called]) => `select ${called} from main.${table} where standing <> 'rejected' and id > (select coalesce(max(id), 0) from kept.${table})`).join(' union ')

interface Paid { at: string; amount: Fen; purpose: string; number: string; shopId: number; shop: string; member?: string }

/** What came by WeChat. Whom the backup knows to be paying, the town asks after by itself. */
const paid = `
  select was.at, was.amount, purpose, was.number, shops.id as shopId, shops.name as shop, members.nickname || ' (' || coalesce(members.phone, members.id) || ')' as member
  from main.wechatOrders as was left join cardOrders on purpose in ('card', 'recharge') and cardOrders.id = referenceId left join cards on cards.id = cardId left join members on members.id = cardOrders.memberId
    left join operatorOrders on purpose = 'ai-pack' and operatorOrders.id = referenceId
    left join shops on shops.id = coalesce(cards.shopId, template ->> 'shopId', operatorOrders.shopId, referenceId)
  where was.state = 'paid' and purpose <> 'payment' and was.id > (select coalesce(max(id), 0) from kept.wechatOrders)`

export const at = (time: string | number) => `${dayOf(time)} ${clockOf(time)}`
/** Those whose time nobody wrote down come last. */
const inTime = <One extends { at: string | null }>(ones: One[]) => ones.sort((one, other) => (one.at ?? '9').localeCompare(other.at ?? '9'))

/** The former town may be damaged: that is why most backups are restored. On a new machine there is none, or another one that had just begun. */
function lostSince(restored: Restored, folder: string, secret: string): string {
  const { backup, before } = restored
  const former = wentOnFrom(restored)
  const hasWronglyRun = readdirSync(dirname(before)).some(name => name > basename(former) && hasRun(`${dirname(before)}/${name}`))
  const isSame = isSameTown(before, folder)
  const ask = (town: string, questions: string[]) => isSame ? compareFiles(`${town}/town.db`, `${folder}/town.db`, questions) : questions.map(() => undefined)
  const [people, ...byOperator] = ask(former, [applied, ...noted, ...decisions]) as [Called[]?, ...(Noted[] | undefined)[]]
  // Customers have paid in each town that was left.
  const byWechat = [...new Set([former, before])].map(town => ask(town, [paid])[0] as Paid[] | undefined)
  const customers = inTime(byWechat.flatMap(rows => rows ?? []))

  const locker = new Locker(secret)
  // In their order: a shop has to open before it can buy anything.
  const again = [...new Set(inTime(byOperator.flatMap(rows => rows ?? [])).map(({ at: time, who, command, amount, holder, bank, account, reason }) => {
    const words = [amount && String(inYuan(amount)), holder, bank, account && (locker.open(account) || '账号'), reason].flatMap(word => word ? quoted(word) : [])
    return `  ${time ? `${at(time)} ` : ''}${oneLine(who)}：npm run town -- ${[command, ...words].join(' ')}`
  }))]
  const cards = customers.filter(({ member }) => member).map(({ at: time, amount, shopId, shop, member }) => `  ${at(time)} ${member} 付给 ${shopId} ${shop} ¥${yuanWords(amount)}`)
  const bought = customers.filter(({ member }) => !member).map(({ at: time, amount, shopId, shop, number }) => `  ${at(time)} ${shopId} ${shop} ¥${yuanWords(amount)}，商户订单号 ${number}`)
  return [
    people?.length && ['备份以后他们提交过申请，城市不认识了。请打电话，请他们再申请一次；店铺会有新的编号，下面的命令里也换成新的：', ...people.map(({ name, phone }) => `  ${oneLine(name)} ${phone}`)],
    again.length && ['备份以后有过这些付款和决定。钱已经付了，不要再转账；城市启动以后，按顺序把命令再执行一遍：', ...again],
    cards.length && ['备份以后顾客买过或者充值过会员卡，钱已经到了商户账上。请商户在App里补给顾客：', ...cards],
    bought.length && ['备份以后商户付给您红包充值或者AI加量包的钱，请在微信支付商户平台退款：', ...bought],
    hasWronglyRun && [`${at(madeAt(former))} 到 ${at(madeAt(before))} 运行的是恢复错了的城市：那时做过的事没有列出来。付过的钱请对照银行的账单，缺少的重新记下来；别的想得起来的，请再做一遍。`],
    [people, ...byOperator, ...byWechat].includes(undefined) && [`${at(madeAt(backup))} 以后付过哪些钱、决定过什么，这里没有完整的记录。先不要转账：请对照银行和微信支付的账单，缺少的重新记下来；再看您自己的记录：申请，关掉的店，退出的合伙人，注销的账号，删除的内容，换过的商户号和手机号。`],
  ].flatMap(lines => lines || []).join('\n')
}

const EARLIER = '上一次恢复时列出的，还没有做完的也要做，相同的只做一次：\n'

/** Writes down what the operator has to do again: whoever closes the window would pay twice. */
export function noteLost(restored: Restored, folder: string, secret = ''): string {
  const former = wentOnFrom(restored)
  const earlier = `${former}/${TO_DO}`
  const toDo = [
    lostSince(restored, folder, secret),
    // Who restores twice would read the second time that nothing is to be done. Once the town has run, most of it is.
    existsSync(earlier) && (hasRun(former) ? `上一次恢复时列出的，没有做完的也要做：cat ${earlier}` : EARLIER + readFileSync(earlier, 'utf8').replaceAll(EARLIER, '').trimEnd()),
  ].filter(Boolean).join('\n')
  if (toDo) writeFileSync(`${folder}/${TO_DO}`, `${toDo}\n`, { mode: 0o600 })
  return toDo
}
