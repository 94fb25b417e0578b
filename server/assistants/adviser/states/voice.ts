/** How the shop's phones announce payments. */
import { voiceSettings } from '../../../back-office/voice-settings/tables'
import { type State, tellFacts } from './state'

export const voice: State[] = [{
  said: /(?:播报|免打扰|语音)[^，,]{0,8}(?:开着|开了|关了|几点|多大|多少|什么时候|音量)(?!.*收不)/,
  tell(asked) {
    // A shop that has settled nothing yet has the usual values.
    const { enabled = true, volume = 80, quietFrom = '', quietTo = '' } = asked.store.first(voiceSettings, { shopId: asked.shop.id }) ?? {}
    return `${tellFacts(asked, [
      [/开着|开了|关了/, enabled ? '语音播报开着' : '语音播报关着'], [/免打扰|几点|什么时候/, quietFrom === quietTo ? '没有设免打扰的时段，全天都会报' : `${quietFrom}到${quietTo}不出声`], [/音量|多大|声音/, `音量是${volume}%`],
    ])}要改，在商户中心点“收款播报”。`
  },
}]
