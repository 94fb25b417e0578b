/** Their pocket money: how much there is, what came in by red packets, and what it paid. */
import { balanceOf, walletOf } from '../../../../billing/money/ledger'
import { type Move, moves } from '../../../../billing/money/tables'
import { money } from '../../../records/measure'
import { dateText, type Own } from '../shops'
import { namedBySum } from '../sum-named'
import { ownTable } from '../table'

/** How pocket money is spent is told as a way, and who they are by their account. */
const never = /哪[里儿]?[能可以]*用|怎么用|没自动|ID|编号/i

/** "零钱还有多少" */
export function balance({ store, member }: Own) {
  return ownTable<{ sum: number }>('balance', {
    called: '零钱', never, elsewhere: /怎么|如何|用[在掉了]|之前|少了/, unit: '元', isThing: true, said: /零钱|余额|钱包|红包(?=[^，]*[剩余还])|还[有剩]|里/,
    rows: () => [{ sum: balanceOf(store, walletOf('member', member.id)) }], call: () => '零钱里',
    facts: [{ said: /(?:[还剩有]|能[抵用付]|多少|几[元块])+钱?/, of: ({ sum }) => `有${money(sum)}` }],
  })
}

/** "零钱怎么少了三块五", "那八块钱是哪来的" */
export function wallet({ store, member }: Own) {
  const all = store.all(moves, { purse: 'member', ownerId: member.id }, { order: '-at' })
  return ownTable<Move>('wallet', {
    called: '零钱进出', never, unit: '笔个次', said: /零钱|余额|红包|钱包|明细|流水|进出|变[动化]/,
    rows: () => all, at: ({ at }) => at, named: text => namedBySum(text, all, ({ amount }) => amount),
    call: ({ note, at, amount }) => `${dateText(at)}${note}${money(Math.abs(amount))}`,
    traits: [
      { said: /红包|[领进收][了到过来]*|[变怎么]*多了/, called: '领到的红包', isName: true, kind: 'way', is: ({ amount }) => amount > 0 },
      { said: /(?<!能)[抵用花][了掉过在到]*|[变怎么]*[少扣]了/, called: '用掉的零钱', isName: true, kind: 'way', is: ({ amount }) => amount < 0 },
    ],
    values: [{ said: /[抵用花领进]/, called: '一共', unit: '元块', most: '最大', least: '最小', of: ({ amount }) => Math.abs(amount) }],
    facts: [{ said: /谁[发送给]?的?|怎么[^，]*|[从在]?哪[里儿]?[来了]?的?|为什么/, of: ({ note }) => note }],
  })
}
