import type { IdentityKind } from './identity'

/** What the backend answers: each family tests its own field, a refusal says why in `msg` or `message`. */
export interface Reply<Data = unknown> {
  status?: number
  code?: number
  msg?: string
  message?: string
  /** The answer to an earlier call: it was done then, not now, as its message says. */
  repeated?: boolean
  /** The login that the call was sent with will never hold again. */
  login_over?: boolean
  /** The call is for those alone who have a login of this kind. */
  login_missing?: IdentityKind
  /** Their red packets are frozen: they can explain themselves. */
  may_appeal?: boolean
  data?: Data
}

/** A list comes as `data.list` with paging fields, or as `data` itself. */
export type PagedList<Row> = Row[] | { list?: Row[]; total?: number }
export type ItemOf<Data> = Data extends readonly (infer Row)[] ? Row : Data extends { list?: readonly (infer Row)[] } ? Row : never
