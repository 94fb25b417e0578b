/** What those who work in the shop earn by whom they bring. */
import { gt } from 'drizzle-orm'
import { dayOf } from '../../../core/town-time'
import { staff } from '../../../identity/accounts/tables'
import { type Promotion, promotions } from '../../../loyalty/invites/tables'
import { shopMembers } from '../../../loyalty/members/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { during } from '../ability'
import type { Question } from '../question'

const EACH = new RegExp(`(?:一个|每个?|人头).{0,4}?(${NUMBER})[元块]`)
/** So much for each whom they brought. */
export function tellBonus(asked: Question): string {
  const { store, shop, words, worker, said: { days } } = asked
  const { name, from, to } = days[0] ?? { name: '到现在', from: dayOf(shop.createdAt), to: dayOf() }
  const each = numberOf(EACH.exec(words)?.[1] ?? '零')
  const onlyBuyers = /[买消]\S{0,2}过/.test(words)
  const counts = ({ memberId }: Promotion) => !onlyBuyers || store.has(shopMembers, [{ shopId: shop.id, memberId }, gt(shopMembers.purchases, 0)])
  const sums = store.all(staff, { shopId: shop.id, removedAt: null }).filter(person => !worker || person.name === worker)
    .map(person => ({ ...person, brought: store.all(promotions, [{ staffId: person.id, isNew: true }, during(promotions.at, { from, to })]).filter(counts).length }))
    .filter(({ brought }) => worker || brought)
  return `${sums.map(({ name: who, brought }) => `${brought * each}元：${who}${name}拉来${brought}位${onlyBuyers ? '买过东西的' : ''}，每位${each}元`).join('；') || `${name}没有员工拉来会员`}。App里发不了工资，要自己转给员工。`
}
