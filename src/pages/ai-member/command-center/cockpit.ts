/** What the cockpit shows: five loads side by side, each with stand-ins, which the page marks as such, when it brings nothing. */
import { reactive } from 'vue'
import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { DataOf } from '@/types/call'
import type { Reply } from '@/types/reply'
import { merchantGet, merchantPost } from '@/utils/api'
import { accepted } from '@/utils/reply'
import { type Metrics, sampleInsight, sampleMetrics, sampleWarnings } from './samples'
import type { SubjectKey } from './subjects'

export type MetricKey = 'revenue' | 'members' | 'coupon' | 'repurchase'
type Warning = DataOf<'GET /api/command-center/forward-warnings'>['warnings'][number]
export type ForwardWarning = Omit<Warning, 'type' | 'priority'> & Partial<Warning>
export type MarketingEvent = DataOf<'GET /api/command-center/marketing-calendar'>['marketingEvents'][number]
export interface Insight {
  businessSummary: string
  peerBenchmark: { label: string; percent: number; trend: number }[]
  tagInsight: { name: string; count: number; percent: number }[]
  /** Who has several tags counts once. */
  taggedMembers: number
}
export type Analysis = DataOf<'GET /api/command-center/metric-analysis'>
export type AiContribution = Analysis['aiContribution']
export type AiMarketing = Partial<DataOf<'GET /api/command-center/ai-marketing-effect'>>
type CruiseFigures = DataOf<'GET /api/subscription/cruise/today-stats'>['overview']

/**
 * For a score that comes without a level: 80 and above is good, from 60 up to 80 medium, anything
 * less bad.
 */
const levelOf = (score: number) => score >= 80 ? 'good' : score >= 60 ? 'medium' : 'bad'

export function useCockpit() {
  const cockpit = reactive({
    metrics: undefined as Metrics | undefined,
    health: undefined as { score: number; level: string } | undefined,
    analyses: {} as Partial<Record<SubjectKey, Analysis>>,
    aiMarketing: {} as AiMarketing,
    warnings: [] as ForwardWarning[],
    insight: undefined as Insight | undefined,
    marketingEvents: [] as MarketingEvent[],
    cruiseEnabled: false,
    cruise: undefined as CruiseFigures | undefined,
    /** Which of them are stand-ins. */
    sampled: { metrics: false, warnings: false, insight: false },
  })

  // A request that rejects makes this reject too, so the load that asked stops there and what it
  // wrote before stays.
  const read = async <Data>(reply: Promise<Reply<Data>>) => accepted(await reply)

  async function loadMetrics() {
    const { metrics, healthScore, score } = await read(merchantPost(apiEndpoints.aiFullReport))
    // The defaults cover fields that are left out, not those that are null.
    const { revenue7d: revenue = 0, newMembers7d: newMembers = 0, couponUsed = 0, couponTotal = 0, repurchaseRate = 0 } = metrics
    // A quiet week has a score too; a shop without any business has none yet.
    if (healthScore?.score) cockpit.health = { score: healthScore.score, level: ({ excellent: 'good', good: 'good', fair: 'medium' } as Record<string, string>)[healthScore.level] ?? 'bad' }
    else if (score) cockpit.health = { score, level: levelOf(score) }
    // With neither revenue nor new members the metrics stay as they were, even if coupons were
    // used; on a first load that leaves them undefined, and loadData puts the samples in. The
    // health score is set before this, so such a shop keeps it.
    if (!revenue && !newMembers) return
    // The coupon's value is a share in percent: 34 used of 50 give 68. A total of 0 divides by 1
    // instead, so nothing used gives 0, and 3 used would give 300, which is cut to 100.
    cockpit.metrics = {
      revenue: { value: revenue, trend: metrics.revenueGrowth ?? 0, bars: metrics.revenueChart ?? [] },
      members: { value: newMembers, trend: metrics.memberGrowth ?? 0, bars: metrics.memberChart ?? [] },
      coupon: { value: Math.min(100, Math.round(couponUsed / Math.max(couponTotal, 1) * 100)), trend: metrics.couponTrend ?? 0, bars: metrics.couponChart ?? [] },
      repurchase: { value: repurchaseRate, trend: metrics.repurchaseTrend ?? 0, bars: metrics.repurchaseChart ?? [] },
    }
    // Samples from a former load have just been replaced, so their mark has to go with them.
    cockpit.sampled.metrics = false
    // Nobody waits for these: the metrics can show while the explanations follow one by one. That
    // works because analyse catches its own failures, so none is left as an unhandled rejection.
    for (const key of ['revenue', 'members', 'coupon', 'repurchase'] as const) void analyse(key)
  }

  /** What stands behind a figure, and what the app added to it. A former analysis is better than none. */
  async function analyse(type: SubjectKey) {
    // A failure becomes undefined here, which leaves the former analysis in place below.
    const found = await read(merchantGet(apiEndpoints.commandMetricAnalysis, { type })).catch(() => undefined)
    if (found) cockpit.analyses[type] = found
  }

  async function loadWarnings() {
    const found = await read(merchantGet(apiEndpoints.commandForwardWarnings))
    // The answer may be the list itself or an object that holds it. An empty list counts as
    // nothing brought, and loadData fills it with samples.
    cockpit.warnings = Array.isArray(found) ? found : found.warnings ?? []
    // Cleared for an empty list too. loadData sets it again where needed, which is right only
    // because it waits for this load first.
    cockpit.sampled.warnings = false
  }
  async function loadInsights() {
    const { summary, peerBenchmark, tagInsight, taggedMembers } = await read(merchantGet(apiEndpoints.commandBusinessSummary))
    // Without a summary the rest of the answer is dropped as well: a former insight stays, and
    // where there is none loadData takes the sample.
    if (!summary) return
    cockpit.insight = { businessSummary: summary, peerBenchmark, tagInsight, taggedMembers }
    cockpit.sampled.insight = false
  }
  async function loadCalendar() {
    // There are no samples for the calendar: without events it stays empty.
    cockpit.marketingEvents = (await read(merchantGet(apiEndpoints.commandMarketingCalendar))).marketingEvents ?? []
  }
  async function loadAIMarketing() {
    cockpit.aiMarketing = await read(merchantGet(apiEndpoints.commandAiMarketingEffect, { days: 30 }))
  }

  async function loadData() {
    // allSettled waits for all five and doesn't reject, so one that fails can't cut the others
    // short. Only the outcome of the first, the metrics, is looked at, so loadMetrics must stay in
    // front.
    const [figures] = await Promise.allSettled([loadMetrics(), loadWarnings(), loadInsights(), loadCalendar(), loadAIMarketing()])
    // Stand-ins are for a shop without business, not for one whose figures got lost.
    if (figures.status === 'rejected' && !cockpit.metrics) throw figures.reason
    const { sampled } = cockpit
    // A failed load without former figures has thrown already, so what gets here without metrics
    // is a shop that was answered and had no business. The samples are shared objects: the loads
    // replace them whole, and nothing may change them in place.
    if (!cockpit.metrics) {
      cockpit.metrics = sampleMetrics
      sampled.metrics = true
    }
    if (!cockpit.warnings.length) {
      cockpit.warnings = sampleWarnings
      sampled.warnings = true
    }
    if (!cockpit.insight) {
      cockpit.insight = sampleInsight
      sampled.insight = true
    }
  }

  async function loadCruiseStatus() {
    const { enabled = false } = await read(merchantGet(furtherEndpoints.cruiseConfig))
    cockpit.cruiseEnabled = enabled
    // The switch is written before this second request, so if that fails, the cruise still counts
    // as enabled, with the figures it had before or none. Where it is off, the figures aren't
    // asked for.
    if (enabled) cockpit.cruise = (await read(merchantGet(furtherEndpoints.cruiseTodayStats, { days: 30 }))).overview
  }

  return { cockpit, loadData, loadCruiseStatus, analyse }
}
