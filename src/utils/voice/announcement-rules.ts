/** How this phone announces a shop's payments, as its merchant set it. What was never set silences nothing. */
import { getStorage, removeStorage } from '@/platform/storage'
import { clockText } from '@/shared/format'

export const voiceKeys = {
  enabled: 'merchant_voice_enabled',
  speakAmount: 'merchant_speak_amount',
  template: 'merchant_voice_template',
  volume: 'merchant_voice_volume',
  quietStart: 'merchant_quiet_hours_start',
  quietEnd: 'merchant_quiet_hours_end',
}

export interface VoiceStyle { /** From 0 to 1. */ volume: number; speaksAmount: boolean }

export const voiceStyle = (): VoiceStyle => ({
  volume: (getStorage<number>(voiceKeys.volume) ?? 100) / 100,
  speaksAmount: getStorage(voiceKeys.speakAmount) !== false,
})

/** Whether it may speak now, by the switch and the quiet hours; these begin with their first minute and end before their last. */
export function mayAnnounce(now = new Date()): boolean {
  if (getStorage(voiceKeys.enabled) === false) return false
  const start = getStorage<string>(voiceKeys.quietStart)
  const end = getStorage<string>(voiceKeys.quietEnd)
  if (!start || !end) return true
  const clock = clockText(now)
  const isQuiet = start > end ? clock >= start || clock < end : clock >= start && clock < end
  return !isQuiet
}

/** They belong to the shop and go with its login. */
export function forgetVoiceSettings() {
  for (const key of Object.values(voiceKeys)) removeStorage(key)
}
