/** Speech to text while it is spoken, handled like `HTTPVoice`. One at a time: all share the app's speech socket. */
import { logger } from '@/utils/log'
import { LONGEST, type VoiceEvents, type VoiceRecogniser } from './http-voice'
import speech, { isNativeAvailable } from './speech-socket'

interface StreamVoiceOptions extends VoiceEvents {
  /** Everything heard up to now; its end may still change. */
  onPartial?: (text: string) => void
}

const RESULT_LIMIT = 5000
const BROKEN = '语音识别异常，请重试'
const log = logger('utils/stream-voice')

export function StreamVoice(options: StreamVoiceOptions): VoiceRecogniser {
  let heard = ''
  let stopped = false
  let over = false
  let limit: ReturnType<typeof setTimeout> | undefined

  async function start() {
    if (!isNativeAvailable()) return fail(BROKEN)
    speech.setCallbacks(({ text, isFinal }) => {
      if (!isFinal) return
      heard += text
      if (stopped) finish()
      else options.onPartial?.(heard)
    }, error => fail('code' in error && error.message || BROKEN, error), status => {
      if (status === 'realtime_recording') {
        limit = setTimeout(stop, LONGEST)
        options.onStart?.()
      }
      if (status === 'realtime_stopped') options.onStop?.()
      if (status === 'closed') fail(BROKEN, status)
    })
    speech.setRealtimeCallbacks(({ text }) => options.onPartial?.(heard + text))
    try {
      await speech.connect()
      speech.sendFullClientRequest()
      speech.startRealtimeStream()
    } catch (error) {
      fail(BROKEN, error)
    }
  }

  function stop() {
    stopped = true
    clearTimeout(limit)
    speech.stopRealtimeStream()
    // After a pause the service may have nothing to add: then the sentences before it are all.
    limit = setTimeout(() => heard ? finish() : fail('识别超时，请重试'), RESULT_LIMIT)
  }

  function cancel() {
    if (over) return
    over = true
    clearTimeout(limit)
    speech.setCallbacks()
    speech.setRealtimeCallbacks()
    speech.close()
  }

  function finish() {
    cancel()
    options.onResult?.(heard)
  }

  function fail(message: string, cause?: unknown) {
    if (over) return
    log.warn('[StreamVoice]', message, cause)
    cancel()
    options.onError?.(message)
  }

  return { start, stop, cancel }
}
