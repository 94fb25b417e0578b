/** What the shops give to whoever fills the card that they hold there. */
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, cards } from '../../../../loyalty/cards/tables'
import { plansOf } from '../../../../loyalty/recharge-plans'
import { NUMBER, numberOf } from '../../../../tools/hearing/numbers'
import { money } from '../../../records/measure'
import type { Named } from '../../../records/table'
import { type Own } from '../shops'
import { ofShops, ownTable } from '../table'

interface Plan { card: Card; paid: number; gift: number }

/** "再充两千", "比一千的划算不" */
const SUM = new RegExp(`[充比和跟](${NUMBER})`, 'g')
const namedBy = (text: string, all: Plan[]): Named<Plan>[] => Array.from(text.matchAll(SUM)).flatMap(({ 0: called, 1: sum, index: at }) => {
  const rows = all.filter(({ paid }) => paid === numberOf(sum) * 100)
  return rows.length ? [{ rows, called, at }] : []
})

const plansFor = ({ store, member }: Own): Plan[] => store.all(cards, { memberId: member.id, kind: 1 }).filter(card => standingOf(card).status === 1)
  .flatMap(card => plansOf(store, card.shopId, { enabled: true }).map(({ paid, gift }): Plan => ({ card, paid, gift })))

export function plans(asker: Own) {
  const all = plansFor(asker)
  const own = ofShops(asker, all, ({ card }) => card.shopId)
  return ownTable<Plan>('plans', {
    ...own, called: '充值方案', unit: '种个', said: /再?充值?|卡/, named: text => namedBy(text, all),
    call: plan => `${own.nameOf(plan)}充${money(plan.paid)}`,
    values: [{ said: /送|赠|划[得不]?[算来]/, called: '', tell: gift => `送${money(gift)}`, unit: '元块', most: '送得最多', least: '送得最少', isEach: true, of: ({ gift }) => gift }],
    facts: [{ said: /一共|总共|里面?有/, of: ({ card, paid, gift }) => `充了以后卡里一共有${money(card.balance + paid + gift)}` }],
  })
}
