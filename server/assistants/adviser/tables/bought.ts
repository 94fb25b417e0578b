/** What the shop has of the operator and of others: its plan, its uses of the AI, whether it may be paid, and its links to outside platforms. */
import { aiQuotas } from '../../../../src/shared/ai-quotas'
import { serviceOf } from '../../../back-office/connections/catalogue'
import { type Connection, connections, syncRuns } from '../../../back-office/connections/tables'
import { quotaOf } from '../../../billing/ai-usage/quota'
import { PACK, quotaKeys } from '../../../billing/ai-usage/scenes'
import { balanceOf, walletOf } from '../../../billing/money/ledger'
import { moves } from '../../../billing/money/tables'
import { type OperatorOrder, operatorOrders } from '../../../billing/operator-orders/tables'
import { owedTo } from '../../../billing/settlement/owed'
import { clockOf, DAY, dayOf } from '../../../core/town-time'
import { type PaymentApplication, paymentApplications } from '../../../onboarding/applications/tables'
import { adPackages } from '../../../promotion/advertising/packages'
import { advertisements } from '../../../promotion/advertising/tables'
import { dayText, untilText } from '../../records/aims'
import { money } from '../../records/measure'
import { namedIn } from '../../records/named'
import { source } from '../../records/source'
import { untilNow } from '../../records/when'
import { partnerOf } from '../people-and-goods'
import type { Whose } from './whose'

type Quota = typeof quotaKeys[number]

/**
 * The rows are the quota keys themselves. Their figures are fetched through `left` whenever a text
 * needs them.
 */
export function quotas({ store, shop: { id: shopId } }: Whose) {
  const left = (quota: Quota) => quotaOf(store, shopId, quota)
  return source<Quota>('quotas', {
    called: '次数', unit: '种', isThing: true, said: /AI|额度|加量包|问你|次数|套餐里/i, rows: () => quotaKeys, call: quota => aiQuotas[quota].name,
    // “问你” is taken as the name of the chat quota, which is not called so in the table. Otherwise
    // both sides are put in capitals, so that “ai” finds “AI”.
    named(text) {
      const chat = /问[你我]/.exec(text)
      return chat ? [{ rows: ['ai_chat'], called: chat[0], at: chat.index }] : namedIn(text.toUpperCase(), [...quotaKeys], quota => aiQuotas[quota].name.toUpperCase())
    },
    // `remaining` includes the packs and `planLeft` does not, so the difference is what the packs
    // hold: 188 remaining with 88 of the plan's leaves 100.
    whole: quota => `还剩${left(quota).remaining}次，加量包里的${left(quota).remaining - left(quota).planLeft}次也在里面，这个月用了${left(quota).used}次`,
    off: quota => left(quota).remaining > 0 ? undefined : `这个月的次数用完了。在“AI消费明细”里买加量包，一包${PACK}次`, note: `用完了，在“AI消费明细”里买加量包，一包${PACK}次；套餐里的次数下个月重新算。`,
  })
}

/**
 * For orders in a state other than success; a paid one is told in plans() with its date and
 * amount.
 */
const paid = { success: '付过了', pending: '还没付', closed: '没付，已经关闭了', cancelled: '取消了', fail: '没付成', refunded: '退款了' }

/**
 * Covers yearly plans and AI packs only; bills() lists the shop's orders of any item.
 */
export function plans(whose: Whose) {
  const { store, shop: { id: shopId } } = whose
  return source<OperatorOrder>('plan', {
    called: '套餐', unit: '个', isThing: true, each: '向平台买的年度套餐和AI加量包，也写着谁是这家店的合伙人', meaning: `有事找${partnerOf(store, whose.shop)}。`,
    said: /专业版|基础版|旗舰版|套餐|(?:加量|话术|军师|建品)包|版本/, elsewhere: /多[了出]|功能|区别|好处|划算|包括/,
    rows: () => store.all(operatorOrders, { shopId, item: ['plan', ...quotaKeys] }, { order: '-id' }),
    call: ({ name }) => name,
    named: text => namedIn(text, store.all(operatorOrders, { shopId, item: ['plan', ...quotaKeys] }, { order: '-id' }), ({ name }) => name),
    // The order holds no end date for a plan, so the merchant is sent to the partner for it, while
    // a pack lasts until it is used up. A paid order without `paidAt` falls back on the day it was
    // placed.
    whole: ({ item, state, paidAt, createdAt, amount }) => `${item === 'plan' ? `哪天到期App里没有记，续费问${partnerOf(store, whose.shop)}` : '用完为止'}，${state === 'success' ? `${dayText(dayOf(paidAt ?? createdAt))}买的，付了${money(amount)}` : paid[state]}`,
  })
}

/** All that the shop ordered of the operator, whether or not it was paid. */
export function bills({ store, shop: { id: shopId } }: Whose) {
  return source<OperatorOrder>('bills', {
    called: '向平台买的服务', unit: '单个笔',
    said: /平台|服务|增值|账单|AI[^，]{0,3}包|加量包|(?:我|店里)[^，]{0,6}(?:单子?|订单|账单)/,
    // Orders are placed in time by when they were made, not by when they were paid.
    at: ({ createdAt }) => createdAt,
    usual: untilNow(),
    rows: () => store.all(operatorOrders, { shopId }, { order: '-createdAt' }),
    call: ({ name, amount, createdAt }) => `${name}（${money(amount)}，${dayText(dayOf(createdAt))}下的单）`,
    traits: [{ said: /(?:没有?|未|待|还要|忘)[^，客]{0,2}付[^，]{0,2}/, called: '付了钱', not: '没付钱', is: ({ state }) => state !== 'pending' }],
    values: [{
      said: /花|付|买|收了?我?|多少钱/,
      called: '付了', unit: '元块', most: '最贵', least: '最便宜',
      // Only paid orders add to the sum; pending, cancelled and refunded ones count as 0.
      of: ({ state, amount }) => state === 'success' ? amount : 0,
      // For a single order its own amount is told, even where `of` gave 0 because it isn't paid;
      // without one, the sum.
      tell: (sum, order) => money(order?.amount ?? sum),
    }],
  })
}

/** What the operator still has to transfer: what customers took from their pocket money, and what its coupons took off. */
export const owed = ({ store, shop }: Whose) => source<number>('owed', {
  called: '平台要转的钱', unit: '笔', isThing: true, said: /平台[^，]{0,6}(?:[欠给转结补]|该)[^，]{0,2}我[^，]*/, rows: () => [owedTo(store, shop.id)], call: () => '平台要转给你的钱',
  // Nothing owed is an answer too: the one row stays, and its 0 is explained instead of shown.
  whole: sum => sum ? `还有${money(sum)}，是客人用零钱和平台券抵掉的` : '现在没有：客人付的钱由微信支付直接结算给你',
})

/** The money that is put aside for advertising, and what was bought of it. */
export function advertising({ store, shop: { id: shopId } }: Whose) {
  // The advertising money has a wallet of its own, and this names the one that belongs to the
  // shop.
  const account = walletOf('advertising', shopId)
  // An advertisement may point to a package that the list doesn't have; it then gets a general
  // name.
  const nameOf = (packageId: number) => adPackages.find(({ id }) => id === packageId)?.name ?? '广告套餐'
  const held = store.all(advertisements, { shopId }, { order: '-expiresAt' }).map(({ packageId, expiresAt }) => `${nameOf(packageId)}${untilText(expiresAt)}`)
  // Only what went out counts as spent. Moves of +5000, -2000 and -1000 give 3000, so topping up
  // does not lower the figure.
  const spent = store.all(moves, { purse: 'advertising', ownerId: shopId }).reduce((sum, { amount }) => sum - Math.min(0, amount), 0)
  return source<number>('advertising', {
    called: '广告账户', unit: '个', isThing: true, said: /广告(?:账户|费|钱)?|推广费/, rows: () => [balanceOf(store, account)], call: () => '广告账户',
    whole: balance => `里还有${money(balance)}，花了${money(spent)}。${held.join('，') || '还没有买过广告套餐'}，能买的有${adPackages.length}种，按月算：${adPackages.map(({ name, price }) => `${name}${money(price)}`).join('，')}`,
  })
}

/**
 * Serves both the full answer and the notice for an application that isn't approved.
 */
const standings = { pending: '还在审核，通过以前先收现金', approved: '通过了，收款码可以用', rejected: '没有通过' }

export function application({ store, shop: { id: shopId } }: Whose) {
  return source<PaymentApplication>('application', {
    called: '开通收款的申请', unit: '个', isThing: true,
    said: /(?:收款码?|支付)[^，]{0,4}(?:申请|审核|开通|批)|(?:申请|审核)[^，]{0,4}(?:收款)?/,
    // Only the latest application is read, so an earlier refusal doesn't show once the shop has
    // applied again.
    rows: () => store.all(paymentApplications, { shopId }, { order: '-id', limit: 1 }),
    call: () => '开通收款的申请',
    whole: ({ standing, reason, at }) => `${standings[standing]}${reason ? `，原因是“${reason}”` : ''}，${dayText(dayOf(at))}交的`,
    off: ({ standing }) => standing === 'approved' ? undefined : standings[standing], note: '在商户中心点“收款码”能看到。',
  })
}

/** As merchants call them. */
const services: [said: RegExp, key: string][] = [[/饿了么|平台乙/, 'eleme'], [/美团|平台甲/, 'meituan_waimai'], [/抖音|短视频/, 'douyin'], [/点评/, 'dianping'], [/客七云|收银/, 'keqiyun']]
/** One that they name and don't have says so, too. */
type Link = Pick<Connection, 'service' | 'enabled'> & Partial<Omit<Connection, 'state'>> & { state: Connection['state'] | 'missing' }
/**
 * Typed by each state, `missing` included, so a new connection state will not compile until it has
 * words here.
 */
const states: Record<Link['state'], string> = { missing: '还没有连接，没有数据过来', authorized: '连接正常', pending: '还在等授权', expired: '授权过期了', revoked: '授权取消了', error: '连接出错了' }
const momentText = (time: string) => `${dayOf(time) === dayOf() ? '今天' : dayText(dayOf(time))}${clockOf(time)}`

/**
 * Connections the shop has and services it only asks about go through the same texts. The latter
 * become rows in state `missing`, so “美团连上了吗” gets an answer though no record exists.
 */
export function links({ store, shop: { id: shopId } }: Whose, question: string) {
  const all: Link[] = store.all(connections, { shopId })
  // Gives each service at most once, with the merchant's own word and where it stood, for `call`
  // and `named` to use.
  const servicesIn = (text: string) => services.flatMap(([said, service]) => { const found = said.exec(text); return found ? [{ called: found[0], at: found.index, service }] : [] })
  const named = servicesIn(question)
  // `enabled` is true because standing() would otherwise say the link was switched off, not that
  // it was never made.
  const missing = named.filter(({ service }) => !all.some(one => one.service === service)).map(({ service }): Link => ({ service, state: 'missing', enabled: true }))
  // Only for a link that isn't working now but has synced before. Both ends are cut to the day, so
  // a last sync on the 20th, asked on the 25th, is 5 days whatever the hour.
  const since = ({ state, syncedAt }: Link) => state !== 'authorized' && syncedAt
    ? `，${dayText(dayOf(syncedAt))}以后没再同步，有${Math.round((Date.parse(dayOf()) - Date.parse(dayOf(syncedAt))) / DAY)}天了`
    : ''
  // The error of the latest failed run; standing() adds it only when the link is in state `error`.
  const failed = ({ service }: Link) => store.first(syncRuns, { shopId, service, succeeded: false }, '-id')?.error
  // A link that is switched off is told as such first, whatever state its authorization is in.
  const standing = (one: Link) => `${one.enabled ? states[one.state] : '连接停用了'}${since(one)}${one.state === 'error' && failed(one) ? `，原因写的是“${failed(one)}”` : ''}`
  // Tells one count of what came over: orders if there are any, else payments, else members. The
  // last sync is given only where since() is empty, or its date would be told twice.
  const whole = (one: Link) => [
    standing(one), one.synced && `一共同步过来${one.synced.order ? `${one.synced.order}单` : one.synced.trade ? `${one.synced.trade}笔收款` : `${one.synced.member ?? 0}位会员`}`,
    one.expiresAt && `授权${untilText(one.expiresAt)}`, one.syncedAt && !since(one) && `最近一次同步是${momentText(one.syncedAt)}`,
  ].filter(Boolean).join('，')
  return source<Link>('links', {
    called: '连接的平台', unit: '个家', isThing: true,
    said: /同步|中间件|连|断|授权|平台|外卖|团购|订单|开始|数据|饿了么|美团|抖音|点评|客七云|收银|来/,
    // A named service without a link takes the place of the whole list. Otherwise links that don't
    // work come first, and toSorted leaves `all` as it was.
    rows: () => missing.length ? missing : all.toSorted((a, b) => Number(a.state === 'authorized') - Number(b.state === 'authorized')),
    // Keeps the merchant's word and puts the catalogue's name behind it, as in “饿了么（外卖平台乙）”,
    // unless that name already contains the word.
    call: ({ service }) => {
      const name = serviceOf(service)?.name ?? service
      const own = named.find(one => one.service === service)?.called
      return own && !name.includes(own) ? `${own}（${name}）` : name
    },
    // Looks through `missing` as well, so that a service without a connection still has a row to
    // be named.
    named: text => servicesIn(text).map(({ called, at, service }) => ({ called, at, rows: [...all, ...missing].filter(one => one.service === service) })),
    facts: [{ said: /怎么|为什么|正常|出错|断|状态|连[着上了]|好的|坏|多少[单笔个位]?|(?<!哪)几[单笔个位]|授权|[到过]期|同步|最近|上次/, of: whole }],
    off: one => one.enabled && one.state === 'authorized' ? undefined : `${standing(one)}。在商户中心点“中间件”，重新授权或手动同步`, note: '在商户中心点“中间件”能看到，断了就重新授权。',
  })
}
