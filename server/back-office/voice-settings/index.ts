import { area, get, post } from '../../core/area'
import { type MerchantCall, refuse, type Switch } from '../../core/call'
import { voiceSettings } from './tables'

declare module '../../core/calls' { interface Areas { voiceSetting: typeof voiceSettingAnswers } }
export const voiceSettingAnswers = area({
  merchantVoiceConfigGet: get(show),
  merchantVoiceConfigUpdate: post(update),
})

const CLOCK = /^([01]\d|2[0-3]):[0-5]\d$/
const LONGEST = 60

const settingsOf = ({ store, ownShop }: MerchantCall) =>
  store.first(voiceSettings, { shopId: ownShop.id }) ?? store.add(voiceSettings, { shopId: ownShop.id })

function show(call: MerchantCall) {
  const { enabled, template, volume, quietFrom, quietTo } = settingsOf(call)
  return { voice_enabled: enabled, voice_template: template, voice_volume: volume, quiet_hours_start: quietFrom, quiet_hours_end: quietTo }
}

/** Each control of the page sends its own field alone. */
function update(call: MerchantCall<{ quiet_hours_start?: string; quiet_hours_end?: string; voice_enabled?: Switch; voice_template?: string; voice_volume?: number }>) {
  const { fields } = call
  const clock = (name: 'quiet_hours_start' | 'quiet_hours_end') => CLOCK.test(call.text(name)) ? call.text(name) : refuse('时间有误')
  call.store.change(voiceSettings, settingsOf(call).id, {
    ...'voice_enabled' in fields && { enabled: call.flag('voice_enabled') ?? false },
    ...'voice_template' in fields && { template: call.text('voice_template').slice(0, LONGEST) },
    ...'voice_volume' in fields && { volume: call.count('音量', 0, 100, 'voice_volume') },
    ...'quiet_hours_start' in fields && { quietFrom: clock('quiet_hours_start') },
    ...'quiet_hours_end' in fields && { quietTo: clock('quiet_hours_end') },
  })
}
