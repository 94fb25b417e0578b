/** What one word stands for in several places: each reads its number as a page does. Tests compare them. */

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Ask = (path: string, body?: object, kind?: 'merchant' | 'member', id?: number) => Promise<any>

/** Every word of a shop with its places; some tell of one of its members. */
export function placesOf(ask: Ask, memberId: number, members: number) {
  const desk = async () => (await ask('quorvex-business/dashboard')).dashboard
  const overview = () => ask('merchant-dashboard/overview')
  const stats = () => ask('merchant-dashboard/members?type=stats')
  const listed = async (lifecycle: string) => (await ask(`merchant-dashboard/members?is_joined=1&lifecycle=${lifecycle}`)).total
  const report = async () => (await ask('ai-business/full-report', {})).metrics
  const week = () => ask('action-plan/weekly-report', {})
  const segments = async () => (await ask('rfm/dashboard')).metrics
  const insight = () => ask('command-center/business-summary')
  const tag = async (name: string) => (await ask('member-tags/defs')).find(({ tag_name }: { tag_name: string }) => tag_name === name)
  const profile = () => ask(`merchant-dashboard/member/${memberId}`)
  const drawer = async (type: string, name: string) =>
    numberIn((await ask(`command-center/metric-analysis?type=${type}`)).details.find(({ label }: { label: string }) => label === name).value)
  const answer = async (question: string, about: RegExp) => numberIn(about.exec((await ask('merchant/ai-ask', { question })).answer)?.[1] ?? '')
  const numberIn = (text: string) => Number(text.replace(/[^\d.]/g, ''))
  const share = async (part: Promise<number>) => Math.round(await part / members * 100)

  return {
    今日订单: {
      desk: async () => (await desk()).today_booking, 'its list': async () => (await ask('booking/list?page=1&limit=1')).stats.todayCount,
      'data center': async () => (await overview()).today_orders, adviser: () => answer('今天有多少订单', /预订有(\d+)个/),
    },
    '订单, 7 days': {
      'data center': async () => (await overview()).week_orders, report: async () => (await report()).orders7d, strategist: async () => (await week()).metrics.orders,
      'command center': () => drawer('revenue', '订单数'), adviser: () => answer('近7天有多少订单', /预订有(\d+)个/),
    },
    本月新增: {
      desk: async () => (await desk()).month_new_members, 'members’ home': async () => (await overview()).members.newThisMonth,
      'command center': () => drawer('members', '本月新增'), adviser: () => answer('本月新增了几个会员', /会员有(\d+)位/),
    },
    '新客, as a stage': { 'members’ home': async () => (await overview()).members.new, 'its list': () => listed('new'), tags: async () => (await tag('新会员')).usage_count },
    '沉睡, as a stage': {
      'members’ home': async () => (await overview()).members.dormant, 'data center': async () => (await stats()).dormant, 'its list': () => listed('dormant'),
      tags: async () => (await tag('沉睡')).usage_count,
    },
    '沉睡, over 60 days': {
      report: async () => (await report()).sleepingMembers, strategist: async () => (await week()).metrics.sleeping,
      'whom it would write to': async () => (await week()).suggestedPlans.find(({ type }: { type: string }) => type === 'recall').target_count,
      adviser: () => answer('沉睡会员怎么唤醒', /会员有(\d+)位/),
    },
    活跃率: {
      'members’ home': () => share(overview().then(({ members }) => members.active)), 'its list': () => share(listed('active')),
      'command center': () => drawer('members', '活跃率'), 'customer analysis': async () => (await segments()).activeRate,
    },
    高价值: {
      tags: () => share(tag('高价值').then(({ usage_count }) => usage_count)),
      'their list': () => share(tag('高价值').then(({ id }) => ask(`member-tags/list?tag_id=${id}`)).then(({ total }) => total)),
      'command center': async () => (await insight()).tagInsight.find(({ name }: { name: string }) => name === '高价值').percent,
      'customer analysis': async () => (await segments()).vipRate,
    },
    标签会员: {
      'command center': async () => (await insight()).taggedMembers,
      tags: async () => (await ask('member-tags/list?page_size=100')).list.filter(({ tags }: { tags: unknown[] }) => tags.length).length,
    },
    领取: {
      desk: async () => (await desk()).coupon_issued, 'list of coupons': async () => (await ask('merchant-coupon')).stats.total_issued,
      'its rows': async () => (await ask('merchant-coupon')).list.reduce((sum: number, { issued_count }: { issued_count: number }) => sum + issued_count, 0),
      adviser: () => answer('优惠券领了几张', /领走(\d+)张/),
    },
    核销: { desk: async () => (await desk()).coupon_used, adviser: () => answer('优惠券用得怎么样', /用掉(\d+)张/) },
    客单价: { report: async () => (await report()).avgValue, 'command center': () => drawer('revenue', '客单价'), 'customer analysis': async () => (await segments()).avgConsume },
    累计省钱: { 'member’s profile': async () => (await profile()).totalCouponsSaved },
    积分: { 'member’s profile': async () => (await profile()).totalPoints, 'what he spent': async () => Math.floor((await profile()).totalAmount) },
  } satisfies Record<string, Record<string, () => Promise<number>>>
}

/** The numbers that a word has, by the place where it stands. */
export async function toldOf(places: Record<string, () => Promise<number>>): Promise<Record<string, number>> {
  return Object.fromEntries(await Promise.all(Object.entries(places).map(async ([place, read]) => [place, await read()])))
}
