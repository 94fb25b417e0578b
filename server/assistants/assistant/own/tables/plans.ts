/** What the shops give to whoever fills the card that they hold there. */
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, cards } from '../../../../loyalty/cards/tables'
import { plansOf } from '../../../../loyalty/recharge-plans'
import { NUMBER, numberOf } from '../../../../tools/hearing/numbers'
import { source } from '../../../records/answer'
import { money } from '../../../records/measure'
import { type Own, shopName, shopsIn } from '../shops'

const SUM = new RegExp(`充(${NUMBER})`)

interface Plan { card: Card; paid: number; gift: number }

export function plans(asker: Own) {
  const { store, member } = asker
  const own = store.all(cards, { memberId: member.id, kind: 1 }).filter(card => standingOf(card).status === 1)
  const all = own.flatMap(card => plansOf(store, card.shopId, { enabled: true }).map(({ paid, gift }): Plan => ({ card, paid, gift })))
  return source<Plan>('plans', {
    // "再充两千"
    named: text => { const said = SUM.exec(text); const rows = all.filter(({ paid }) => said && paid === numberOf(said[1]) * 100); return rows.length ? [{ rows, called: said![0], at: said!.index }] : [] },
    called: '充值方案', unit: '种个', said: /充值?|再充/, rows: () => all, call: ({ card, paid, gift }) => `${shopName(asker, card.shopId)}充${money(paid)}送${money(gift)}`,
    who: ({ card }) => card.shopId, nameOf: ({ card }) => shopName(asker, card.shopId), people: shopsIn(asker, () => own.map(({ shopId }) => shopId)),
    values: [{ said: /送|赠/, called: '送', unit: '元块', most: '送得最多', least: '送得最少', of: ({ gift }) => gift }],
    facts: [{ said: /一共|总共|里面?有/, of: ({ card, paid, gift }) => `充了以后卡里一共有${money(card.balance + paid + gift)}` }],
  })
}
