/** Their pocket money: how much there is, what came in by red packets, and what it paid. */
import { balanceOf, walletOf } from '../../../../billing/money/ledger'
import { type Move, moves } from '../../../../billing/money/tables'
import { money } from '../../../records/measure'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

const movesOf = ({ store, member }: Own): Move[] => store.all(moves, { purse: 'member', ownerId: member.id }, { order: '-at' })
const call = ({ note, at, amount }: Move) => `${dateText(at)}${note}${money(Math.abs(amount))}`
const FEW = 4

/** "零钱还有多少", "怎么少了三块五": what came and went last says why. */
export function balance(asker: Own) {
  const all = movesOf(asker)
  const sumOf = (own: Move[]) => money(own.reduce((sum, { amount }) => sum + Math.abs(amount), 0))
  const [got, spent] = [all.filter(({ amount }) => amount > 0), all.filter(({ amount }) => amount < 0)]
  return ownTable<{ sum: number }>('balance', {
    called: '零钱', unit: '元', isThing: true, said: /零钱/, rows: () => [{ sum: balanceOf(asker.store, walletOf('member', asker.member.id)) }], call: ({ sum }) => `零钱里有${money(sum)}`,
    whole: () => all.length ? `领过${got.length}个红包，一共${sumOf(got)}，付款时抵掉${sumOf(spent)}。最近的是${all.slice(0, FEW).map(call).join('、')}` : '还没有领过红包',
  })
}

export const wallet = (asker: Own) => ownTable<Move>('wallet', {
  called: '零钱进出', unit: '笔个次', said: /零钱/, rows: () => movesOf(asker), at: ({ at }) => at, call,
  traits: [
    { said: /领/, called: '领到的红包', isName: true, kind: 'way', is: ({ amount }) => amount > 0 }, { said: /用/, called: '用掉的零钱', isName: true, kind: 'way', is: ({ amount }) => amount < 0 },
  ],
  values: [{ said: /钱/, called: '一共', unit: '元块', most: '最大', least: '最小', of: ({ amount }) => Math.abs(amount) }],
})
