/** The shop's links to outside services: whether they work, when something last came over them, and how much. */
import { serviceOf } from '../../../back-office/connections/catalogue'
import { type Connection, connections, syncRuns } from '../../../back-office/connections/tables'
import { dayOf } from '../../../core/town-time'
import { during } from '../ability'
import type { Asked } from '../question'
import { dayText, momentText } from '../takings/days'
import { type State, tellFacts } from './state'

/** As merchants call them. */
const services: [said: RegExp, key: string][] = [
  [/饿了么|平台乙/, 'eleme'], [/美团|平台甲/, 'meituan_waimai'], [/抖音|短视频/, 'douyin'], [/点评/, 'dianping'], [/客七云|收银/, 'keqiyun'],
]
const types: [said: RegExp, type: string][] = [[/外卖/, 'food_delivery'], [/团购/, 'group_buy']]

const states: Record<Connection['state'], string> = { authorized: '连接正常', pending: '还在等授权', expired: '授权过期了', revoked: '授权取消了', error: '连接出错了' }

function tellOne(asked: Asked, { shopId, service, state, enabled, syncedAt, synced, expiresAt }: Connection): string {
  const { said: { days, about } } = asked
  const failed = asked.store.first(syncRuns, { shopId, service, succeeded: false }, '-id')
  const onDays = days.length ? `${days[0].name}${asked.store.has(syncRuns, [{ shopId, service, succeeded: true }, during(syncRuns.at, days[0])]) ? '同步过' : '没有同步成'}，` : ''
  const last = syncedAt ? `最近一次同步是${momentText(syncedAt)}` : '还没有同步过'
  const since = state !== 'authorized' && syncedAt ? `，${dayText(dayOf(syncedAt))}以后没再同步` : ''
  const standing = `${enabled ? states[state] : '连接停用了'}${since}${state === 'error' && failed?.error ? `，原因写的是“${failed.error}”` : ''}`
  const { order = 0, trade = 0, member = 0, product = 0 } = synced ?? {}
  const kind = about.includes('会员') ? `${member}位会员` : /商品|菜/.test(about) ? `${product}个商品` : order ? `${order}单` : `${trade}笔收款`
  const count = `一共同步过来${kind}${days.length ? `（只有总数，${days[0].name}的分不出来）` : ''}`
  const told = tellFacts(asked, [[/怎么|为什么|正常|出错|断|状态|连[着上了]|好的|坏/, standing], [/多少|(?<!哪)几[单笔个位]/, count], [/授权|到期|过期/, expiresAt ? `授权到${dayText(dayOf(expiresAt))}` : '授权没有期限'], [/没(?:有)?同步|不同步|同步[了过]|最近|上次|(?:哪天|什么时候|几时)[^，,]{0,3}同步/, since ? standing : `${onDays}${last}`]])
  const name = serviceOf(service)?.name ?? service
  const called = services.find(([, key]) => key === service)?.[0].exec(about)?.[0] ?? name
  return `${name.includes(called) ? name : `${called}（${name}）`}${told}${state === 'authorized' ? '' : `${told.includes(standing) ? '' : `现在${standing}。`}在商户中心点“中间件”，重新授权试试。`}`
}

function tellConnections(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about } } = asked
  const own = store.all(connections, { shopId })
  const named = services.find(([said]) => said.test(about))
  const type = types.find(([said]) => said.test(about))?.[1]
  const meant = own.filter(({ service }) => named ? service === named[1] : !type || serviceOf(service)?.type === type)
  return meant.length ? meant.map(one => tellOne(asked, one)).join('\n') : `${named ? `${named[0].exec(about)![0]}还没有连接` : '还没有连接这样的平台'}，没有数据过来。要连，在商户中心点“中间件”。`
}

export const links: State[] = [
  { said: /同步|中间件|(?:外卖平台|团购平台|饿了么|美团|抖音|点评|客七云|平台[甲乙]|收银系统)[^，,]{0,12}(?:连|断|授权|进来|过来|[几多]少?[单笔]|正常|出错)/, tell: tellConnections },
]
