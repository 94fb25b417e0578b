/** Says aloud that money has come in: with recorded clips, else by the online speech service, else by the phone's own voice. */
import { createPlayer, type Player } from '@/platform/player'
import { withQuery } from '@/platform/request'
import { type SpeechEngine, startSpeechEngine } from '@/platform/speech'
import { getDeviceInfo } from '@/platform/system'
import type { PaymentNotice } from '@/types/payment'
import { appConfig, ONLINE_SPEECH_URL } from '@/utils/config'
import { logger } from '@/utils/log'
import type { VoiceStyle } from './announcement-rules'
import { playPresetVoice } from './payment-voice-preset'

const log = logger('utils/payment-voice')

let ttsPlayer: Player | undefined
let systemTtsEngine: SpeechEngine | undefined

/** True when some way spoke the announcement. Payments that come together are announced side by side. */
export async function broadcastPaymentVoice(
  { amount, channel, merchantName = '', volume, speaksAmount = true }: PaymentNotice & Partial<VoiceStyle> & { merchantName?: string },
): Promise<boolean> {
  const isAlipay = channel === 'alipay'
  const paid = String(amount).replaceAll(',', '')
  const text = `${merchantName}${isAlipay ? '支付宝' : '微信'}收款${speaksAmount ? `${paid}元` : ''}`
  log.log('[PaymentVoice] 商户端播报:', text)

  const number = /\d+(\.\d+)?/.exec(paid)?.[0]
  if (number) {
    try {
      await playPresetVoice({ amount: speaksAmount ? Number(number) : undefined, channel: isAlipay ? 'alipay' : 'wechat', volume })
      return true
    } catch (error) {
      log.warn('[PaymentVoice] 预置语音失败:', error)
    }
  }
  if (getDeviceInfo().platform === 'ios' || appConfig.ttsConfig?.enabled === true) {
    if (await playOnlineTts(text)) return true
    log.warn('[PaymentVoice] 百度TTS失败，降级到系统TTS')
  }
  return speakSystemTts(text)
}

/** A new announcement takes the place of the one that is still playing. */
async function playOnlineTts(text: string): Promise<boolean> {
  const { per = 0, spd = 5, pit = 5, vol = 15 } = appConfig.ttsConfig ?? {}
  try {
    ttsPlayer?.release()
    ttsPlayer = createPlayer()
    await ttsPlayer.play(withQuery(`${ONLINE_SPEECH_URL}/text2audio`, { tex: text, ie: 'UTF-8', per, spd, pit, vol, aue: 3 }))
    return true
  } catch (error) {
    log.warn('[PaymentVoice] 在线语音播放失败:', error)
    return false
  }
}

/** True when the phone has a voice of its own. A start that failed is tried again at the next call. */
async function initSystemTts(): Promise<boolean> {
  systemTtsEngine ??= await startSpeechEngine()
  if (!systemTtsEngine) log.warn('[PaymentVoice] ❌ 系统TTS初始化失败')
  return systemTtsEngine !== undefined
}

async function speakSystemTts(text: string): Promise<boolean> {
  log.log('[PaymentVoice] 系统TTS开始播报:', text)
  return await initSystemTts() && systemTtsEngine!.speak(text)
}

export async function isTtsAvailable(): Promise<boolean> {
  return appConfig.ttsConfig?.enabled !== false || initSystemTts()
}

/** Stops the online speech that is still playing. */
export function destroyTts() {
  ttsPlayer?.release()
  ttsPlayer = undefined
}
