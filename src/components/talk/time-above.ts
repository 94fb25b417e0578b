import { clockAndDayText, clockText, dayText, toDate } from '@/shared/format'
import type { CsMessage, TalkSide } from '@/types/message'

const PAUSE = 5 * 60000
const DAY = 24 * 60 * 60000

const yesterdayNamed = (time: string) => dayText(time) === dayText(Date.now() - DAY) ? `昨天 ${clockText(time)}` : clockAndDayText(time)

/**
 * The times that stand above the messages: over the first, and after a pause.
 * A resident's pause lies between two messages, a shop's since the last time that was shown.
 */
export function timesAbove(messages: Pick<CsMessage, 'created_at'>[], side: TalkSide): string[] {
  let since: string | undefined
  return messages.map(({ created_at }) => {
    const isShown = since === undefined || Number(toDate(created_at)) - Number(toDate(since)) > PAUSE
    if (isShown || side === 'member') since = created_at
    if (!isShown) return ''
    return side === 'member' ? clockAndDayText(created_at) : yesterdayNamed(created_at)
  })
}
