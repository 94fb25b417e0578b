/** What the running app asks and tells: its version, and what residents do in it, of which only a shop's looks are counted. */
import { lte } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { wayToPay } from '../../billing/wechat-pay'
import { countLook } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import type { Call } from '../../core/call'
import { isSampleTown } from '../../core/sample'
import { wechatLogin } from '../accounts/wechat'
import { sendPackage } from './releases'
import { differences } from './tables'

const HEARTBEAT_INTERVAL = 10000
const MOST_DIFFERENCES = 200

declare module '../../core/calls' { interface Areas { appService: typeof appService } }
export const appService = area({
  town: get(describeTown),
  checkVersion: get(latestRelease),
  appOpen: post((_: Call<Session & { device_id?: string; platform?: string; app_version?: string }>) => ({ heartbeat_interval: HEARTBEAT_INTERVAL })),
  appClose: post((_: Call<Session>) => null),
  heartbeat: post((_: Call<Session & { current_page?: string; current_page_title?: string }>) => null),
  behaviorTrack: post(countShopLook),
  devDiffReport: post(noteDifference),
}, {
  'GET /media/releases/:name': sendPackage,
})

/** What the app asks before it pretends anything, or sends somebody to WeChat. */
function describeTown({ store, backend }: Call) {
  const { wechat } = backend.settings
  return { is_sample: isSampleTown(store), wechat_login: wechat && wechatLogin(wechat), payment: wayToPay(backend) }
}

/** Which visit it belongs to, and whose. */
interface Session { session_id?: string; member_id?: Id }

function latestRelease(call: Call<{ current_version?: string; platform?: string }>) {
  const { release } = call.backend.settings
  return { ...release, needUpdate: release !== undefined && isNewer(release.version, call.text('current_version')) }
}

/** "1.10" comes after "1.9.3". */
const isNewer = (version: string, than: string) => version.localeCompare(than, 'en', { numeric: true }) > 0

interface SeenEvent extends Session {
  event_type?: string
  target_id?: Id
  target_type?: string
  target_name?: string
  business_id?: ShopId | string
}

/** Who looked isn't kept. */
function countShopLook(call: Call<SeenEvent>) {
  const shop = call.text('event_type') === 'view_merchant' && call.store.find(shops, call.number('target_id'))
  if (shop) countLook(call.store, shop, 'viewCount')
}

/** Anybody may report, so only so much is kept. */
function noteDifference(call: Call<{ method?: string; url?: string; diffs?: unknown }>) {
  const { id } = call.store.add(differences, {
    method: call.text('method').slice(0, 10),
    url: call.text('url').slice(0, 500),
    differences: JSON.stringify(call.field('diffs') ?? []).slice(0, 2000),
  })
  call.store.remove(differences, lte(differences.id, id - MOST_DIFFERENCES))
}
