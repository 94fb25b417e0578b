import { useAction } from '@/composables/action'
import { useLoaded } from '@/composables/loaded'
import { apiEndpoints } from '@/shared/endpoints'
import type { Id } from '@/types/id'
import { merchantGet, merchantPost } from '@/utils/api'
import { accepted } from '@/utils/reply'
import { ui } from '@/utils/ui'
import type { ActionPlan, SuggestedPlan } from './plans'

const confirm = async (plan_id: Id) => accepted(await merchantPost(apiEndpoints.actionPlanConfirm, { plan_id }))
const execute = async (plan_id: Id) => accepted(await merchantPost(apiEndpoints.actionPlanExecute, { plan_id }))?.message || '执行完成'

/** Its number, under which it is saved first where it has none yet. */
async function saved(plan: SuggestedPlan): Promise<Id> {
  if (plan.id !== undefined) return plan.id
  const made = accepted(await merchantPost(apiEndpoints.actionPlanGenerate, { plan_type: plan.type }))
  return plan.id = accepted(await merchantPost(apiEndpoints.actionPlanSave, made.plan)).id
}

/** The shop's plans, and what the merchant does with them. Each success leads to their execution, and where a plan went out, on to what became of it. */
export function usePlans(showExecution: () => void, showReport: (plan: { id: Id }) => unknown) {
  const { record: plans, reload: loadPlans } = useLoaded({ load: () => merchantGet(apiEndpoints.actionPlanList) })

  /** All that changes a plan goes through here, one at a time: nobody gets a notice twice. */
  const { run: carryOut, busy } = useAction({
    run: (work: () => Promise<string | undefined>, _then?: () => unknown) => work().then(message => ({ status: 1, msg: message ?? '' })),
    success: ({ msg }) => msg, failure: '执行失败',
    async onSuccess(_, __, then) {
      showExecution()
      then?.()
      await loadPlans()
    },
  })

  const confirmSuggested = (plan: SuggestedPlan) => carryOut(async () => {
    await confirm(await saved(plan))
    return '方案已确认，请前往执行'
  })
  const confirmAndExecute = (plan: SuggestedPlan) => carryOut(async () => {
    const id = await saved(plan)
    await confirm(id)
    return execute(id)
  }, () => showReport({ id: plan.id! }))

  async function confirmPlan({ id }: ActionPlan) {
    const agreed = await ui.confirm({ title: '确认方案', content: '确认此方案后，可以点击"执行发送"推送给目标会员', confirmText: '确认' })
    if (agreed) await carryOut(() => confirm(id).then(() => '已确认'))
  }
  async function executePlan({ id }: ActionPlan) {
    const agreed = await ui.confirm({ title: '确认执行', content: '执行后将向目标会员发送消息，部分会员可能因月度限额被跳过。确认执行？', confirmText: '确认' })
    if (agreed) await carryOut(() => execute(id), () => showReport({ id }))
  }

  return { plans, busy, confirmSuggested, confirmAndExecute, confirmPlan, executePlan }
}
