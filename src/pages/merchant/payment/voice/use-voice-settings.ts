import { ref } from 'vue'
import { useRenewed } from '@/composables/renewal'
import { getStorage, setStorage } from '@/platform/storage'
import { apiEndpoints } from '@/shared/endpoints'
import { merchantGet, merchantPost } from '@/utils/api'
import { succeeded } from '@/utils/reply'
import { voiceKeys } from '@/utils/voice/announcement-rules'

const usual = { template: '{channel}收款{amount}元', volume: 80, quietStart: '22:00', quietEnd: '08:00' }

/** The backend's names; whether the sum is told concerns this phone alone. */
const fields = {
  enabled: 'voice_enabled', template: 'voice_template', volume: 'voice_volume', quietStart: 'quiet_hours_start', quietEnd: 'quiet_hours_end', speakAmount: undefined,
} as const

/** How payments are announced: kept by the backend for the shop, and on this phone, where the announcements read it. */
export function useVoiceSettings() {
  const settings = ref({ ...usual, enabled: getStorage(voiceKeys.enabled) !== false, speakAmount: getStorage(voiceKeys.speakAmount) !== false })
  type Name = keyof typeof fields

  const { run: load } = useRenewed(() => merchantGet(apiEndpoints.merchantVoiceConfigGet), reply => {
    if (!succeeded(reply) || !reply.data) return
    const { voice_enabled, voice_template, voice_volume, quiet_hours_start, quiet_hours_end } = reply.data
    const loaded = {
      enabled: voice_enabled, template: voice_template || usual.template, volume: voice_volume ?? usual.volume,
      quietStart: quiet_hours_start || usual.quietStart, quietEnd: quiet_hours_end || usual.quietEnd,
    }
    Object.assign(settings.value, loaded)
    for (const [name, value] of Object.entries(loaded)) setStorage(voiceKeys[name as Name], value)
  }, () => {
    for (const name of ['template', 'volume', 'quietStart', 'quietEnd'] as const) Object.assign(settings.value, { [name]: getStorage(voiceKeys[name]) ?? usual[name] })
  })

  function change<Changed extends Name>(name: Changed, value: (typeof settings.value)[Changed]) {
    settings.value[name] = value
    setStorage(voiceKeys[name], value)
    const field = fields[name]
    if (field) merchantPost(apiEndpoints.merchantVoiceConfigUpdate, { [field]: value }).catch(() => {})
  }
  return { settings, load, change }
}
