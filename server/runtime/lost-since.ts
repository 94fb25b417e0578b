/** What a restore makes the town forget: payments that its operator would make a second time, and what they had decided. It stands in the former town, and not in the backup. */
import { existsSync, readdirSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import type { Fen } from '../../src/types/numbers'
import { inYuan, yuanWords } from '../billing/money/amounts'
import { compareFiles } from '../core/store/database'
import { Locker } from '../core/store/locker'
import { oneLine } from '../core/text'
import { clockOf, dayOf } from '../core/town-time'
import { isSameTown } from '../identity/accounts/secret'
import { madeAt } from './backups'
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

interface Paid { at: string; amount: Fen; purpose: string; number: string; shopId: number; shop: string; member?: string }

/** What came by WeChat. Whom the backup knows to be paying, the town asks after by itself. */
const paid = `
  select was.at, was.amount, purpose, was.number, shops.id as shopId, shops.name as shop, members.nickname || ' (' || coalesce(members.phone, members.id) || ')' as member
  from main.wechatOrders as was left join cardOrders on purpose in ('card', 'recharge') and cardOrders.id = referenceId left join cards on cards.id = cardId left join members on members.id = cardOrders.memberId
    left join operatorOrders on purpose = 'ai-pack' and operatorOrders.id = referenceId
    left join shops on shops.id = coalesce(cards.shopId, template ->> 'shopId', operatorOrders.shopId, referenceId)
  where was.state = 'paid' and purpose <> 'payment' and was.id > (select coalesce(max(id), 0) from kept.wechatOrders)`

const at = (time: string | number) => `${dayOf(time)} ${clockOf(time)}`
/** Those whose time nobody wrote down come last. */
const inTime = <One extends { at: string | null }>(ones: One[]) => ones.sort((one, other) => (one.at ?? '9').localeCompare(other.at ?? '9'))

/** `before` may be damaged: that is why most backups are restored. Undefined where it was another town, begun before this one was restored. */
export function lostSince({ backup, before }: { backup: string; before: string }, folder: string, secret = ''): string | undefined {
  if (!isSameTown(before, folder)) return undefined
  const [customers, ...byOperator] = compareFiles(`${before}/town.db`, `${folder}/town.db`, [paid, ...noted, ...decisions]) as [Paid[]?, ...(Noted[] | undefined)[]]
  const [byHand, decided] = [byOperator.slice(0, noted.length), byOperator.slice(noted.length)]
  const locker = new Locker(secret)
  const again = (found: typeof byOperator) => [...new Set(inTime(found.flatMap(rows => rows ?? [])).map(({ at: time, who, command, amount, holder, bank, account, reason }) => {
    const words = [amount && String(inYuan(amount)), holder, bank, account && (locker.open(account) || 'ACCOUNT'), reason].flatMap(word => word ? quoted(word) : [])
    return `  ${time ? `${at(time)} ` : ''}${oneLine(who)}: ${[command, ...words].join(' ')}`
  }))]
  const cards = inTime(customers?.filter(({ member }) => member) ?? []).map(({ at: time, amount, shopId, shop, member }) => `  ${at(time)} ¥${yuanWords(amount)} by ${member} to ${shopId} ${shop}`)
  const bought = inTime(customers?.filter(({ member }) => !member) ?? []).map(({ at: time, amount, shopId, shop, number }) => `  ${at(time)} ¥${yuanWords(amount)} by ${shopId} ${shop}, order ${number}`)
  const [payments, others] = [again(byHand), again(decided)]
  return [
    payments.length && ['You had noted since that backup what follows. Once the town runs, note it again by the same commands, and transfer nothing twice:', ...payments],
    others.length && ['You or those concerned had decided since that backup what follows. Give these commands, too:', ...others],
    cards.length && ['Customers had bought or refilled cards, which their shops must make good:', ...cards],
    bought.length && ['Shops had paid you for red packets or AI packs: give it back on WeChat Pay’s pages:', ...bought],
    [customers, ...byHand].includes(undefined) && [`Not all that was paid since ${at(madeAt(backup))} can be read any more: look into the records of your bank and of WeChat Pay.`],
    decided.includes(undefined) && [`Not all that was decided since ${at(madeAt(backup))} can be read any more: shops and partners that left, deleted accounts and posts, other numbers at WeChat Pay. Look into your notes.`],
  ].flatMap(lines => lines || []).join('\n')
}

/** Who restores twice would read the second time that nothing is to be done. */
export function earlierLists(before: string): string[] {
  const folder = dirname(before)
  return existsSync(folder) ? readdirSync(folder).filter(name => name.endsWith('.txt') && name !== `${basename(before)}.txt`).map(name => `${folder}/${name}`) : []
}
