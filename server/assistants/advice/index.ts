/** What a shop is advised today, and the report behind it: computed from its records by plain rules, which the texts say. */
import type { ShopId } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { area, elsewhere, get, post } from '../../core/area'
import type { MerchantCall, Paging, Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { healthOf } from '../../sales/health'
import { factsOf } from './facts'
import { findingsIn, toMembers } from './findings'
import { showReport } from './report'
import { type Advice, advices } from './tables'

declare module '../../core/calls' { interface Areas { advice: typeof adviceAnswers } }
export const adviceAnswers = area({
  dailyAdvice: post((call: MerchantCall<{ force_refresh?: Switch }>) => adviceRecord(adviceOf(call.store, call.ownShop.id, call.flag('force_refresh')))),
  aiFullReport: post(showReport),
  merchantAdviceHistory: get(listEarlier),
})

/** One for each day, unless it is asked for again. When a reason for it is gone, it is renewed without another use of the AI. */
export function adviceOf(store: Store, shopId: ShopId, again = false): Advice {
  const day = dayOf()
  const known = store.first(advices, { shopId, day })
  const found = findingsIn(factsOf(store, shopId))
  const holds = known?.actions.every(known => found.some(({ action }) => action === known))
  if (known && holds && !again) return known
  const [{ kind, about, title, why }] = found
  if (!known || again) useAi(store, shopId, 'summary', title)
  if (known) store.remove(advices, known.id)
  return store.add(advices, {
    shopId, day, kind, about, score: healthOf(store, shopId).score, title, content: `${why}（由店铺记录按规则得出）`, suggestion: why,
    actions: found.map(({ action }) => action),
  })
}

const adviceRecord = ({ id, day, kind, title, content, suggestion, actions, at }: Advice) => ({
  // The page writes it under each action: the reason for one of several would be wrong for the others. Whom to write to it tells by itself.
  id, advice_date: day, suggest_type: kind, title, content, suggestion: actions.length > 1 ? '' : suggestion, action_items: actions.filter(action => !toMembers.includes(action)), created_at: at,
})

function listEarlier(call: MerchantCall<{ type?: string } & Paging>) {
  const about = call.text('type')
  return call.pageOf(advices, { shopId: call.ownShop.id, ...about && { about: about as Advice['about'] } }, ['-day', '-id'], earlierRecord)
}

const earlierRecord = ({ id, about, title, suggestion, score, actions, at }: Advice) => ({
  id, type: about, title, summary: suggestion, content: elsewhere<string>(), created_at: at, metrics: { health_score: score, suggestions_count: actions.length, high_priority: elsewhere<number>() },
})
