/** A shop's links to outside services. No invented trade reaches its products, members or takings: a run only counts. */
import { area, get, post } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import { isSampleTown } from '../../core/sample'
import { agree, invite, showAgreement } from './agreement'
import { serviceOf, servicesIn } from './catalogue'
import { type Connection, connections, type Synced, type SyncRun, syncRuns } from './tables'

declare module '../../core/calls' { interface Areas { connection: typeof connectionAnswers } }
export const connectionAnswers = area({
  extPlatforms: get(({ store }: Call) => servicesIn(store)),
  extConnections: get((call: MerchantCall) => call.store.all(connections, { shopId: linkedShop(call) }).map(connectionRecord)),
  extConnectionDetail: get('/:service', showConnection),
  extAuthUrl: post(invite),
  extPause: post((call: MerchantCall<{ platformName?: string }>) => switchSync(call, false)),
  extResume: post((call: MerchantCall<{ platformName?: string }>) => switchSync(call, true)),
  extSetPrimary: post(makePrimary),
  extDisconnect: post((call: MerchantCall<{ platformName?: string }>) => { call.store.change(connections, ownConnection(call).id, { state: 'revoked', enabled: false, primary: false }) }),
  extSync: post(synchronise),
  extSyncLog: get(listRuns),
}, { 'GET /api/platform-agreement/:secret': showAgreement, 'POST /api/platform-agreement/:secret': agree })

const kinds: (keyof Synced)[] = ['product', 'trade', 'member', 'order']
const SHOWN = 10

const isPast = (time?: string) => time !== undefined && Date.parse(time) < Date.now()
const stateOf = ({ state, expiresAt }: Connection) => state === 'authorized' && isPast(expiresAt) ? 'expired' : state

function connectionRecord(connection: Connection) {
  const { id, service, enabled, primary, authorizedAt, expiresAt, syncedAt, synced } = connection
  const about = serviceOf(service)
  return {
    id, platform_name: service, platform_type: about?.type, platformInfo: about, status: stateOf(connection), sync_enabled: enabled, is_primary: primary,
    auth_at: authorizedAt, token_expire_at: expiresAt, last_sync_trade_at: syncedAt,
    total_synced_products: synced?.product ?? 0, total_synced_trades: synced?.trade ?? 0, total_synced_members: synced?.member ?? 0, total_synced_orders: synced?.order ?? 0,
  }
}

const runRecord = ({ id, service, kind, succeeded, count, duration, error, at }: SyncRun) =>
  ({
    id, platform_name: service, sync_type: kind, status: succeeded ? 'success' : 'failed', synced_count: count, duration_ms: duration,
    error_message: error || undefined, created_at: at,
  })

/** None in a real town: what was counted there before was made up. */
const linkedShop = ({ store, ownShop }: MerchantCall) => isSampleTown(store) ? ownShop.id : undefined

const ownConnection = (call: MerchantCall<{ platformName?: string }>, service = call.text('platformName')) => call.store.first(connections, { shopId: linkedShop(call), service }) ?? refuse('还没有连接该平台')

function showConnection(call: MerchantCall) {
  const connection = ownConnection(call, call.context.req.param('service'))
  const { shopId, service } = connection
  return { connection: connectionRecord(connection), recentLogs: { list: call.store.all(syncRuns, { shopId, service }, { order: '-id', limit: SHOWN }).map(runRecord) } }
}

function switchSync(call: MerchantCall<{ platformName?: string }>, enabled: boolean) {
  const connection = ownConnection(call)
  if (stateOf(connection) !== 'authorized') refuse('连接已失效，请重新授权')
  call.store.change(connections, connection.id, { enabled })
}

function makePrimary(call: MerchantCall) {
  const { id, shopId, state } = ownConnection(call)
  if (state === 'revoked') refuse('连接已解除')
  call.store.change(connections, { shopId }, { primary: false })
  call.store.change(connections, id, { primary: true })
}

/** A service that is in trouble answers with an error each time; that stands in the log too. */
function synchronise(call: MerchantCall<{ platformName?: string }>) {
  const { store } = call
  const connection = ownConnection(call)
  const { id, shopId, service, synced } = connection
  const state = stateOf(connection)
  if (state === 'revoked') refuse('连接已解除，请重新授权')
  const failed = { expired: '授权已过期，请重新授权', error: '平台暂时没有响应', pending: '还没有完成授权', authorized: '' }[state]
  const total = { product: 0, trade: 0, member: 0, order: 0, ...synced }
  kinds.forEach((kind, index) => {
    const count = failed ? 0 : 1 + (id + index + total[kind]) % 6
    total[kind] += count
    store.add(syncRuns, { shopId, service, kind, succeeded: !failed, count, duration: 180 + index * 95, error: failed })
  })
  if (failed) return { failed }
  store.change(connections, id, { synced: total, syncedAt: new Date().toISOString() })
}

function listRuns(call: MerchantCall<{ syncType?: string; status?: string } & Paging>) {
  const kind = kinds.find(known => known === call.text('syncType'))
  const status = call.text('status')
  return call.pageOf(syncRuns, { shopId: linkedShop(call), ...kind && { kind }, ...status && { succeeded: status === 'success' } }, '-id', runRecord)
}
