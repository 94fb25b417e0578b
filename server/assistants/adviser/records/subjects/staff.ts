/** Who works for the shop, by whom they brought. */
import { type Staff, staff } from '../../../../identity/accounts/tables'
import { promotions } from '../../../../loyalty/invites/tables'
import type { Days } from '../../../../tools/hearing/period'
import { during } from '../../ability'
import type { Asked } from '../../question'
import type { Subject } from './subject'

/**
 * Counts only invitations marked as new; without days it counts those of all time. Each call asks
 * the store again, and a rank calls it while sorting, so the cost grows with every comparison.
 */
const broughtBy = ({ id }: Staff, { store }: Asked, days?: Days) => store.count(promotions, [{ staffId: id, isNew: true }, ...days ? [during(promotions.at, days)] : []])

export const ofStaff: Subject<Staff> = {
  unit: '位', called: '员工', alone: ['named', 'trait', 'rank', 'sum'], name: ({ name }) => name, all: ({ store, shop }) => store.all(staff, { shopId: shop.id, removedAt: null }),
  // Sorted by where each name stands in the question, so a comparison tells them in the order in
  // which they were asked. Removed staff are not found by name, just as they are missing from
  // all().
  named: ({ store, shop, said: { about } }) => store.all(staff, { shopId: shop.id, removedAt: null }).filter(({ name }) => about.includes(name)).sort((a, b) => about.indexOf(a.name) - about.indexOf(b.name)),
  traits: [{ said: /(?:一个[^，,]{0,2})?没[^，,]{0,3}[拉带招]到?/, what: () => '拉到人', whose: (asked, days) => person => broughtBy(person, asked, days) > 0 }],
  figures: [
    { said: /扫/, asked: /扫/, called: '', unit: '次', most: '扫码最多', least: '扫码最少', of: ({ scans }) => scans, tell: value => `扫码${value}次`, isSum: true },
    { said: /[拉带招人]/, asked: /(?:拉|带|招|推)[^，,]{0,4}(?:几|多少|没)/, called: '拉了', unit: '个位人', most: '拉的人最多', least: '拉的人最少', of: broughtBy, tell: value => `${value}位`, isSum: true },
  ],
}
