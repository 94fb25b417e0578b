import type { Id } from '../../../src/types/id'
import type { ShopId, Yuan } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { area, get, post } from '../../core/area'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { type RechargePlan, rechargePlans } from './tables'

declare module '../../core/calls' { interface Areas { rechargePlan: typeof rechargePlanAnswers } }
export const rechargePlanAnswers = area({
  rechargePlanList: get(({ store, ownShop }: MerchantCall) => ({ list: plansOf(store, ownShop.id).map(planRecord) })),
  rechargePlanCreate: post((call: MerchantCall<PlanTerms>) => ({ id: call.store.add(rechargePlans, { ...planIn(call), shopId: call.ownShop.id }).id })),
  rechargePlanUpdate: post((call: MerchantCall<PlanTerms & { id: Id }>) => { call.store.change(rechargePlans, ownPlan(call).id, planIn(call)) }),
  rechargePlanToggle: post((call: MerchantCall<{ id: Id }>) => {
    const { id, enabled } = ownPlan(call)
    call.store.change(rechargePlans, id, { enabled: !enabled })
    return { status: Number(!enabled) }
  }),
  rechargePlanDelete: post((call: MerchantCall<{ id: Id }>) => { call.store.remove(rechargePlans, ownPlan(call).id) }),
})

const LONGEST = 50
const MOST = 1e7

/** The larger its number, the further up. Residents are offered the enabled ones. */
export const plansOf = (store: Store, shopId: ShopId, only: { enabled?: true } = {}): RechargePlan[] =>
  store.all(rechargePlans, { shopId, ...only }, { order: ['-sortOrder', 'id'] })

export const planRecord = ({ id, name, paid, gift, sortOrder, enabled }: RechargePlan) =>
  ({ id, name, pay_amount: inYuan(paid), gift_amount: inYuan(gift), total_amount: inYuan(paid + gift), sort_order: sortOrder, status: Number(enabled) })

const ownPlan = (call: MerchantCall<{ id: Id }>) => call.store.first(rechargePlans, { id: call.number('id'), shopId: call.ownShop.id }) ?? refuse('方案不存在')

interface PlanTerms {
  name?: string
  pay_amount?: Yuan
  gift_amount?: Yuan
  sort_order?: number
}

function planIn(call: Call<PlanTerms>) {
  const name = call.text('name').slice(0, LONGEST) || refuse('请填写方案名称')
  const paid = call.fen('pay_amount') ?? 0
  const gift = call.fen('gift_amount') ?? 0
  if (paid < 1 || paid > MOST || gift > MOST) refuse('金额有误')
  return { name, paid, gift, sortOrder: Math.trunc(call.number('sort_order') ?? 0) }
}
