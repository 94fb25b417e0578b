/** What the running app asks and tells: its version, and what residents do in it. */
import { area, get, post } from './area'
import type { Call } from './call'
import { sendPackage } from './releases'
import type { BehaviorRecord } from './town'

const HEARTBEAT_INTERVAL = 10000
/**
 * When the list grows past this, entries are dropped from its front.
 */
const MOST_EVENTS = 5000
const MOST_DIFFERENCES = 200

/**
 * The handlers are function declarations further down, which can be used before they are written;
 * as constants they would not exist yet when this runs. None may be async, or `area` throws while
 * loading.
 */
export const appService = area({
  checkVersion: get(latestRelease),
  appOpen: post(() => ({ heartbeat_interval: HEARTBEAT_INTERVAL })),
  appClose: post(() => null),
  heartbeat: post(notePage),
  behaviorTrack: post(noteEvent),
}, {
  // The assistant goes by plain rules, so it needs no key.
  'GET /api/quorvex/ai-config-status': () => ({ has_qwen_key: false, has_dashscope_key: false }),
  'GET /media/releases/:name': sendPackage,
  'POST /api/dev-diff/report': noteDifference,
})

function latestRelease(call: Call) {
  const { release } = call.backend.settings
  // With no release set, spreading undefined adds no fields and needUpdate is false.
  return { ...release, needUpdate: release !== undefined && release.version !== call.text('current_version') }
}

function notePage(call: Call) {
  // Only a known member has a last page; a heartbeat from anybody else changes nothing.
  if (call.maybeMember) call.maybeMember.lastPage = call.text('current_page')
}

function noteEvent(call: Call) {
  const type = call.text('event_type')
  // False for other events and undefined for a shop that isn't found. Neither raises a view count,
  // but the event is recorded all the same.
  const seen = type === 'view_merchant' && call.store.find('shops', call.number('target_id'))
  if (seen) seen.viewCount++
  recordEvent(call, {
    type,
    targetType: call.text('target_type'),
    targetId: call.number('target_id'),
    name: call.text('target_name'),
    shopId: call.number('business_id'),
  })
}

/**
 * Callers leave out the id, the member and the time. The last two are filled in here, so they
 * can't differ from the call itself; for a visitor who isn't logged in the member is undefined.
 */
export function recordEvent(call: Call, event: Omit<BehaviorRecord, 'id' | 'memberId' | 'at'>) {
  const { events } = call.town
  call.store.add('events', { ...event, memberId: call.maybeMember?.id, at: new Date().toISOString() })
  // With 5001 entries one is removed. It changes the town's own list in place, so `events` must
  // not be a copy.
  if (events.length > MOST_EVENTS) events.splice(0, events.length - MOST_EVENTS)
}

/** Anybody may report, so only so much is kept. */
function noteDifference(call: Call) {
  const { differences } = call.town
  // Each field is cut to a length, so that a single report can't take up much room either. Missing
  // `diffs` are kept as an empty list.
  call.store.add('differences', {
    method: call.text('method').slice(0, 10),
    url: call.text('url').slice(0, 500),
    differences: JSON.stringify(call.field('diffs') ?? []).slice(0, 2000),
    at: new Date().toISOString(),
  })
  // Needs no condition: splice treats a negative count as 0, so 150 entries lose none and 201 lose
  // one.
  differences.splice(0, differences.length - MOST_DIFFERENCES)
}
