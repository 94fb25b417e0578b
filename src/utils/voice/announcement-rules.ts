import { getStorage } from '@/platform/storage'
import { clockText } from '@/utils/format'

/** Whether a shop's phone may speak now, by the merchant's switch and quiet hours. What was never set silences nothing. */
export function mayAnnounce(now = new Date()): boolean {
  if (getStorage('merchant_voice_enabled') === false) return false
  const start = getStorage<string>('merchant_quiet_hours_start')
  const end = getStorage<string>('merchant_quiet_hours_end')
  if (!start || !end) return true
  const clock = clockText(now)
  const isQuiet = start > end ? clock >= start || clock < end : clock >= start && clock < end
  return !isQuiet
}
