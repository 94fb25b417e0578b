/** How two backends answered the same request. */
export interface ReplySide {
  /** An answer came, whatever its status. */
  ok: boolean
  statusCode: number | null
  code: number | null
  msg: string | null
  err?: string
}

export interface ReplyDifference {
  field: 'HTTP状态码' | '业务code' | '字段差异' | '网络'
  remote?: number | string | null
  local?: number | string | null
  remoteOnly?: string[]
  localOnly?: string[]
  remoteKeys?: string[]
  localKeys?: string[]
}

export interface DualLogEntry {
  url: string
  method: string
  elapsed: number
  ts: number
  remote: ReplySide
  local: ReplySide
  match: boolean
  diffs: ReplyDifference[]
}

/** What the backend is told of a request that was answered differently. */
export interface DiffReport {
  url: string
  method: string
  remote_status: number | null
  local_status: number | null
  remote_code: number | null
  local_code: number | null
  diffs: ReplyDifference[]
  remote_err: string | null
  local_err: string | null
  elapsed_ms: number
}
