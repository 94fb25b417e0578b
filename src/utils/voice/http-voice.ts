/** Speech to text in one go: the whole phrase is recorded and uploaded, then comes back as text. */
import { deleteSound, record, type Recorder, saveSound } from '@/platform/recorder'
import { uploadFile } from '@/platform/request'
import type { Sound } from '@/platform/sound'
import { apiEndpoints } from '@/shared/endpoints'
import type { Reply } from '@/types/reply'
import { appConfig } from '@/utils/config'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export interface VoiceEvents {
  /** Sound is being taken. */
  onStart?: () => void
  /** No more sound is taken, for whatever reason. */
  onStop?: () => void
  onResult?: (text: string) => void
  onError?: (message: string) => void
}

export interface HTTPVoiceOptions extends VoiceEvents {
  /** The path that recognises; by default the residents'. */
  endpoint?: string
  /** Whose login goes with the upload; by default the first at hand. */
  tokenKey?: 'merchantToken' | 'memberToken' | 'token'
}

export interface VoiceRecogniser {
  start: () => void
  /** Ends the recording; the text follows. */
  stop: () => void
  /** Ends everything, even while the permission is being asked; no text follows. */
  cancel: () => void
}

/** A phrase ends by itself after a minute. */
export const LONGEST = 60000
const log = logger('utils/http-voice')

export function HTTPVoice(options: HTTPVoiceOptions = {}): VoiceRecogniser & { isRecording: () => boolean } {
  let recorder: Recorder | undefined
  let recording = false
  let upload: AbortController | undefined

  function start() {
    if (recorder) return log.log('[HTTPVoice] 已在录音中，忽略重复start')
    recorder = record({
      duration: LONGEST,
      onStart() {
        recording = true
        options.onStart?.()
      },
      onPiece(sound) {
        end()
        if (sound.length) void recognise(sound)
        else options.onError?.('录音失败：文件未生成')
      },
      onError(why) {
        end()
        options.onError?.(why)
      },
    })
  }

  function end() {
    const wasRecording = recording
    recorder = undefined
    recording = false
    if (wasRecording) options.onStop?.()
  }

  function stop() {
    if (recording) recorder?.stop()
  }

  function cancel() {
    recorder?.cancel()
    upload?.abort()
    end()
  }

  async function recognise(sound: Sound) {
    const { signal } = upload = new AbortController()
    try {
      const text = await send(sound, signal)
      if (!signal.aborted) options.onResult?.(text)
    } catch (error) {
      if (signal.aborted) return
      log.error('[HTTPVoice] 识别失败:', error)
      options.onError?.(typeof error === 'string' ? error : '识别服务暂不可用')
    }
  }

  /** Fails with a text for the user. */
  async function send(sound: Sound, signal: AbortSignal): Promise<string> {
    const url = appConfig.apiBaseUrl + (options.endpoint || apiEndpoints.voiceRecognize)
    const token = tokenFor(options.tokenKey)
    log.log('[HTTPVoice] 上传:', url, options.tokenKey, Boolean(token))
    const file = saveSound(sound)
    ui.showLoading('识别中...')
    try {
      const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {}
      const { data } = await uploadFile({ url, filePath: file.filePath, headers, signal }).catch(() => { throw '网络异常，请重试' })
      return textOf(data)
    } finally {
      ui.hideLoading()
      deleteSound(file)
    }
  }

  return { start, stop, cancel, isRecording: () => recording }
}

function tokenFor(key: HTTPVoiceOptions['tokenKey']): string | null {
  const merchant = key === 'memberToken' || key === 'token' ? null : authStore.getMerchantToken()
  if (merchant || key === 'merchantToken') return merchant
  return authStore.getMemberToken() || authStore.getLegacyToken()
}

function textOf(answer: string): string {
  let reply: Reply<{ text?: string }> | null
  try {
    reply = JSON.parse(answer)
  } catch {
    throw '识别结果解析失败'
  }
  if (reply && succeeded(reply) && reply.data?.text) return reply.data.text
  throw reply?.msg || '未识别到内容'
}
