/** Asks two backends the same and notes where their answers differ; the app goes on with the remote one's. Loaded only for that. */
import { shallowReactive } from 'vue'
import { type HttpReply, request, type RequestOptions } from '@/platform/request'
import type { DiffReport, DualLogEntry, ReplyDifference, ReplySide } from '@/types/dual'
import type { Reply } from '@/types/reply'
import { appConfig } from '@/utils/config'

type Message = Omit<RequestOptions, 'url'>
type Outcome = PromiseSettledResult<HttpReply<unknown>>

/**
 * The most entries that the log keeps; the oldest go first.
 */
const MOST_ENTRIES = 200
const REPORT_TIMEOUT = 5000

/** Newest first; it lives as long as the app runs. */
const dualLog = shallowReactive<DualLogEntry[]>([])

/**
 * Gives the live list and not a copy: a page that shows it follows new entries, and clearing
 * empties the same array.
 */
export const getDualLog = (): readonly DualLogEntry[] => dualLog
export const clearDualLog = () => void dualLog.splice(0)

/**
 * Both requests start together and neither failure stops the other. The caller waits for the
 * slower of the two, and `elapsed` measures that wait.
 */
export async function dualRequest<Data>(path: string, message: Message): Promise<HttpReply<Data>> {
  const { method = 'GET' } = message
  // This replaces the encoding that the caller chose, because it is spread in after the message.
  const encoding = method === 'POST' || method === 'PUT' || method === 'PATCH' ? 'json' : 'form'
  const start = Date.now()
  const [remote, local] = await Promise.allSettled([appConfig.remoteApiBaseUrl, appConfig.localApiBaseUrl].map(
    base => request<Data>({ ...message, encoding, url: base + path }),
  ))
  // Logged before the throw, so that a remote failure leaves an entry too.
  addDualLog(compareResponses(path, method, remote, local, Date.now() - start))
  if (remote.status === 'rejected') throw remote.reason
  return remote.value
}

/**
 * Contents are compared only when both sides answered. If either failed, or both did, one network
 * entry says so, and the pair never counts as a match.
 */
function compareResponses(url: string, method: string, remoteOutcome: Outcome, localOutcome: Outcome, elapsed: number): DualLogEntry {
  const remote = sideOf(remoteOutcome)
  const local = sideOf(localOutcome)
  const diffs: ReplyDifference[] = []

  if (remote.ok && local.ok) {
    if (remote.statusCode !== local.statusCode) diffs.push({ field: 'HTTP状态码', remote: remote.statusCode, local: local.statusCode })
    if (remote.code !== local.code) diffs.push({ field: '业务code', remote: remote.code, local: local.code })
    // Sorted, so that the order in which a backend writes its fields doesn't show in the entry.
    const remoteKeys = Object.keys(bodyOf(remoteOutcome)).sort()
    const localKeys = Object.keys(bodyOf(localOutcome)).sort()
    const remoteOnly = remoteKeys.filter(key => !localKeys.includes(key))
    const localOnly = localKeys.filter(key => !remoteKeys.includes(key))
    if (remoteOnly.length || localOnly.length) diffs.push({ field: '字段差异', remoteOnly, localOnly, remoteKeys, localKeys })
  } else {
    diffs.push({ field: '网络', remote: remote.ok ? '成功' : '失败', local: local.ok ? '成功' : '失败' })
  }
  return { url, method, elapsed, ts: Date.now(), remote, local, match: !diffs.length, diffs }
}

/**
 * A side without an answer has null in place of a status, and its error is cut to 80 characters.
 */
function sideOf(outcome: Outcome): ReplySide {
  if (outcome.status === 'rejected') return { ok: false, statusCode: null, code: null, msg: null, err: String(outcome.reason).slice(0, 80) }
  const { code = null, msg = null } = bodyOf(outcome)
  return { ok: true, statusCode: outcome.value.statusCode, code, msg }
}

/**
 * Texts, null and failed requests count as a body without fields. An array passes, and its indexes
 * are compared as field names.
 */
function bodyOf(outcome: Outcome): Reply {
  const body = outcome.status === 'fulfilled' && outcome.value.data
  return body && typeof body === 'object' ? body : {}
}

function addDualLog(entry: DualLogEntry) {
  dualLog.unshift(entry)
  // Cuts everything from position 200 on; with 201 entries that is the oldest one.
  dualLog.splice(MOST_ENTRIES)
  if (!entry.match) reportDiff(entry)
}

/** Nobody waits for the report, and none is missed when it doesn't arrive. */
function reportDiff({ url, method, remote, local, diffs, elapsed }: DualLogEntry) {
  // Missing errors become null, since JSON would drop an undefined field.
  const report: DiffReport = {
    url,
    method,
    remote_status: remote.statusCode,
    local_status: local.statusCode,
    remote_code: remote.code,
    local_code: local.code,
    diffs,
    remote_err: remote.err || null,
    local_err: local.err || null,
    elapsed_ms: elapsed,
  }
  // Sent straight through the platform and to the remote backend alone. Going through
  // `dualRequest` would compare the report's own answers and could set off further reports.
  request({
    url: `${appConfig.remoteApiBaseUrl}/api/dev-diff/report`, method: 'POST', data: { ...report }, timeout: REPORT_TIMEOUT,
  }).catch(() => {})
}
