/** What the AI did for a shop, and what that cost: one log behind all of it. */
import { aiQuotas } from '../../../src/shared/ai-quotas'
import { area, get, post } from '../../core/area'
import type { MerchantCall, Paging } from '../../core/call'
import { timeText } from '../../core/town-time'
import { buyPack, packages } from './packs'
import { quotaOf } from './quota'
import { showDay, showOverview, showScenes, showServices, showTrend } from './reports'
import { quotaKeys } from './scenes'
import { aiUses } from './tables'

export { useAi } from './quota'

declare module '../../core/calls' { interface Areas { aiUsage: typeof aiUsage } }
export const aiUsage = area({
  aiQuotaSummary: get(({ store, ownShop }: MerchantCall) => Object.fromEntries(quotaKeys.map(key => [key, quotaOf(store, ownShop.id, key)]))),
  aiQuotaPackages: get(() => packages),
  aiQuotaPurchaseApp: post(buyPack),
  aiQuotaConsumeLog: get(listUses),
  aiQuotaConsumeByScene: get(showScenes),
  aiQuotaConsumeByService: get(showServices),
  aiQuotaConsumeDailyTrend: get(showTrend),
  aiQuotaConsumeOverview: get(showOverview),
  aiQuotaConsumeDetail: get(showDay),
})

function listUses(call: MerchantCall<{ quota_key?: string } & Paging>) {
  const quota = quotaKeys.find(key => key === call.text('quota_key'))
  const page = call.pageOf(aiUses, { shopId: call.ownShop.id, ...quota && { quota } }, ['-at', '-id'], ({ id, quota, scene, summary, fromPack, at }) => ({
    id,
    quotaKey: quota,
    quotaName: aiQuotas[quota].name,
    aiScene: scene,
    status: '成功',
    consumeType: fromPack ? '加量包' : '套餐配额',
    // Its first ten letters are read as the town's day.
    createdAt: `${timeText(at).replace(' ', 'T')}+08:00`,
    responseSummary: summary,
  }))
  // What failed isn't counted, and so isn't noted.
  return { ...page, succeeded: page.total }
}
