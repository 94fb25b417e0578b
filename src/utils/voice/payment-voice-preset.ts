/** Announces a payment with recorded clips: the channel's, then the amount's. */
import { createPlayer } from '@/platform/player'
import { FILES_BASE_URL } from '@/utils/config'
import { logger } from '@/utils/log'
import { amountToVoiceTokens, recordedAmounts } from '../../shared/spoken-amount'

type PaymentChannel = 'wechat' | 'alipay'

const log = logger('utils/payment-voice-preset')
const presetClip = (name: string) => `${FILES_BASE_URL}/voice/preset/${name}.mp3`
const amountClip = (amount: number) => `${FILES_BASE_URL}/voice/amount/amount_${amount}.mp3`

/** Plays sounds one after another; fails with the first that can't be played. */
async function playAudioSequence(urls: string[], volume = 1) {
  if (!urls.length) throw new Error('无可播放的音频')
  const player = createPlayer(volume)
  try {
    for (const url of urls) await player.play(url)
  } catch (error) {
    log.error('[PresetVoice] 音频播放失败:', error)
    throw error
  } finally {
    player.release()
  }
}

interface Announcement { /** Absent when the sum stays untold. */ amount?: number; channel?: PaymentChannel; /** From 0 to 1. */ volume?: number }

export async function playPresetVoice({ amount, channel = 'wechat', volume }: Announcement) {
  if (amount === undefined) return playAudioSequence([presetClip(channel)], volume)
  const whole = Math.round(amount * 100) / 100
  if (recordedAmounts.includes(whole)) {
    log.log('[PresetVoice] 尝试预合成完整播报:', amountClip(whole))
    try {
      return await playAudioSequence([presetClip(channel), amountClip(whole)], volume)
    } catch (error) {
      log.warn('[PresetVoice] 预合成播放失败，降级单字拼接:', error)
    }
  }
  log.log('[PresetVoice] 使用单字拼接')
  await playAudioSequence([channel, ...amountToVoiceTokens(amount)].map(presetClip), volume)
}
