import { isLost } from '@/platform/request'
import type { PagedList, Reply } from '@/types/reply'

/** The reply families: which field says that a call went well. */
export const succeeded = (reply: Reply) => Number(reply.status) === 1
/** What an accepted call brought; a refusal is thrown, for whoever does several calls in one go. */
export function accepted<Data>(reply: Reply<Data>): Data {
  if (!succeeded(reply)) throw reply
  return reply.data as Data
}
export const codeSucceeded = (reply: Reply) => reply.code === 0
/** The customer segment calls answer `status` 0 for success. */
export const zeroSucceeded = (reply: Reply) => reply.status === 0
/** Messages and notices answer `code` 200, or `status` 1. */
export const messageSucceeded = (reply: Reply) => reply.code === 200 || succeeded(reply)
/** Claims and a few newer calls answer in either family. */
export const eitherSucceeded = (reply: Reply) => codeSucceeded(reply) || succeeded(reply)

/** What to say instead of "done" to whoever gets an earlier answer again; nothing otherwise. */
export const doneBefore = (reply: Reply | true): string | undefined => reply !== true && reply.repeated ? reply.msg : undefined

/** Why a call failed: the server's own words, else the page's, which may have others for when no answer came. */
export function failureText(cause: unknown, fallback: string, lost = fallback): string {
  if (isLost(cause)) return lost
  if (typeof cause === 'string' && cause) return cause
  // A TypeError and its kin speak to programmers.
  const isFault = cause instanceof Error && cause.name !== 'Error'
  if (cause && typeof cause === 'object' && !isFault) {
    const { msg, message, errMsg } = cause as Reply & { errMsg?: string }
    for (const text of [msg, message, errMsg]) if (typeof text === 'string' && text) return text
  }
  return fallback
}

/** The rows of a list reply, whichever of its shapes it has. */
export function listOf<Row>(data: PagedList<Row> | null | undefined): Row[] {
  if (Array.isArray(data)) return data
  return Array.isArray(data?.list) ? data.list : []
}
