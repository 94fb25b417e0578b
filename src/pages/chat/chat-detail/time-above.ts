import type { CsMessage } from '@/types/message'
import { clockAndDayText, toDate } from '@/utils/format'

const PAUSE = 5 * 60000

/** The time that stands above a message: over the first one, and after a pause. */
export function timeAbove({ created_at }: Pick<CsMessage, 'created_at'>, before?: Pick<CsMessage, 'created_at'>): string {
  if (before) {
    const gap = Number(toDate(created_at)) - Number(toDate(before.created_at))
    if (!(gap > PAUSE)) return ''
  }
  return clockAndDayText(created_at)
}
