import type { Fen } from '../../../src/types/numbers'
import { sumNamed, yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { mustMeanAgain, toldOfToday } from '../../billing/money/paid-by-hand'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed, mustConfirm, reasonIn } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { employees, partners } from '../../identity/accounts/tables'
import { dueTo, type Earner, earner, earnerOf, HOW_TO_PAY, inWords, lastAccount, paidByHand } from './due'
import { type Withdrawal, withdrawals } from './tables'
import { accountOf, endWithdrawal, withdraw } from './withdraw'

/** Numbers are easily mixed up: whose it is, and how much. */
const described = (store: Store, withdrawal: Withdrawal) => `提现 ${withdrawal.id}，${earnerOf(store, withdrawal).name}¥${yuanWords(withdrawal.amount)}`

const withdrawalNamed = ({ store }: Backend, id = '') => store.find(withdrawals, Number(id) || undefined) ?? refuse(`${id ? `没有提现 ${id}。` : '哪一笔？'}等待处理的：npm run town -- withdrawals`)

const PAID_ANYWAY = '其实已经转了账，就记下来：npm run town -- pay-employee 手机号 金额 开户人 银行 账号'

export default {
  withdrawals: {
    usage: '',
    does: '合伙人申请的提现，以及转到哪个账户',
    run: ({ store, locker }) => listed(store.all(withdrawals, { state: ['pending', 'processing'] }).map(withdrawal => {
      const { id, amount, holder, account, bank, branch } = withdrawal
      return `${id} ${earnerOf(store, withdrawal).name}¥${yuanWords(amount)}，转到 ${[holder, account && locker.open(account), bank, branch].filter(Boolean).join('，')}`
    }), '没有等待处理的提现。', `先在银行转账，再记下来：npm run town -- payout 编号 paid
拒绝，钱退回他的余额：npm run town -- payout 编号 refuse 原因`),
  },
  payout: {
    usage: '提现编号 begin|paid|refuse [原因…]',
    does: '一笔提现：begin 开始处理；paid 您已经在银行转账；refuse 拒绝，或者收回记错的付款，钱退回他的余额',
    run(backend, id, how, ...words) {
      const withdrawal = withdrawalNamed(backend, id)
      if (how !== 'refuse' && words.length) refuse(`多写了“${words.join(' ')}”：一次只能写一个编号。`)
      if (how === 'paid') endWithdrawal(backend.store, withdrawal)
      else if (how === 'refuse') {
        const reason = reasonIn(words)
        // Its number may be a slip for one that waits.
        if (withdrawal.paidAt) mustConfirm(`${described(backend.store, withdrawal)}：${dayOf(withdrawal.paidAt)} 已经记为付款。拒绝它，就是收回那次记录，钱退回他的余额。`)
        endWithdrawal(backend.store, withdrawal, reason)
      } else if (how !== 'begin') refuse(`请在编号后面写 begin（开始处理）、paid（已经转账）或 refuse（拒绝），例如 npm run town -- payout ${withdrawal.id} paid`)
      else if (withdrawal.state !== 'pending') refuse(`提现 ${withdrawal.id} 已经在处理，或者处理完了。`)
      else backend.store.change(withdrawals, withdrawal.id, { state: 'processing' })
      return `${described(backend.store, withdrawal)}：${{
        begin: `开始处理。请先在银行转账，再记下来：npm run town -- payout ${withdrawal.id} paid`,
        paid: `已记为付款。记错了就收回：npm run town -- payout ${withdrawal.id} refuse 原因`,
        refuse: `${withdrawal.state === 'paid' ? '付款的记录已收回' : '已拒绝'}，钱退回了他的余额。${PAID_ANYWAY}`,
      }[how]}`
    },
  },
  'pay-employee': {
    usage: '[手机号 [金额 开户人 银行 账号…]]',
    does: '记下您已经转给合伙人的员工、退出的合伙人的收益：他们不能在App里申请提现。不写金额，就显示还要付多少',
    run(backend, phone, sum, holder, bank, ...account) {
      if (!phone) return listed(dueTo(backend, paidByHand(backend)), '没有要付的收益。', HOW_TO_PAY)
      const { store, locker } = backend
      const { name, ...owner } = earnerNamed(store, phone)
      if (!sum) return listed(dueTo(backend, [{ name, ...owner }]), `没有要付给${name}的收益。`, HOW_TO_PAY)
      const noted = store.all(withdrawals, { ...owner, state: 'paid' }).map(one => ({ ...one, at: one.paidAt ?? one.at }))
      // As "pay-shop" takes one back.
      if (sum.startsWith('-')) refuseBelowZero(name, noted, sumNamed(sum.slice(1)))
      const amount = sumNamed(sum)
      const due = balanceOf(store, walletOf(owner.ownerKind, owner.ownerId))
      if (amount > due) refuse(`${name}最多还能拿 ¥${yuanWords(due)}。${toldOfToday(noted)}`)
      mustMeanAgain(name, noted, amount)
      // "1 0" is a sum with a space in it.
      if (!bank || !holder || /^\d+$/.test(holder)) refuse('请在金额后面写明开户人、银行和账号。金额中间不能有空格。')
      const [last, now] = [lastAccount(backend, { name, ...owner }), { holder, bank, number: account.join('').replace(/\s/g, '') }]
      const locked = accountOf(locker, now.number)
      // A digit that is lost once would be there the next time, too.
      if (last && (last.holder !== holder || last.number !== now.number)) mustConfirm(`${name}上次的钱转到 ${inWords(last)}，这次写的是 ${inWords(now)}。`)
      const withdrawal = withdraw(store, { ...owner, amount, holder, bank, ...locked })
      endWithdrawal(store, withdrawal)
      return `${described(store, withdrawal)}：已记为付款。${toldOfToday(noted)}记错了就收回：npm run town -- payout ${withdrawal.id} refuse 原因`
    },
  },
} satisfies Commands

function refuseBelowZero(name: string, noted: Withdrawal[], amount: Fen): never {
  const wrong = noted.findLast(one => one.amount === amount)
  return refuse(wrong ? `记错了就这样收回：npm run town -- payout ${wrong.id} refuse 原因` : `没有给${name}记过 ¥${yuanWords(amount)}，没有什么要收回。`)
}

/** Who is both, has two balances: "partner:13800000004" is the one. A partner who quit and came back gets first what was left. */
function earnerNamed(store: Store, named: string): Earner {
  const [phone, kind] = named.split(':').reverse() as [string, string?]
  const earners = [['employee', employees] as const, ['partner', partners as unknown as typeof employees] as const].flatMap(([ownerKind, table]) =>
    kind && kind !== ownerKind ? [] : store.all(table, { phone }).map(person => earner(ownerKind, person)))
  if (new Set(earners.map(({ ownerKind }) => ownerKind)).size > 1) refuse(`${phone} 既是合伙人，又是合伙人的员工。付合伙人的收益，请写 partner:${phone}；付员工的，写 employee:${phone}。`)
  return earners.find(({ ownerKind, ownerId }) => balanceOf(store, walletOf(ownerKind, ownerId)) > 0) ?? earners.at(-1) ?? refuse(`没有哪位合伙人或员工用手机号“${phone}”。`)
}
