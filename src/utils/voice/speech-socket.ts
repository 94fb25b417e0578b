/** Speech to text while it is spoken: the microphone's sound goes out over a socket, the recognised words come back. */
import { canRecord, record, type Recorder, saveSound } from '@/platform/recorder'
import { openSocket, type Socket } from '@/platform/socket'
import { appConfig } from '@/utils/config'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { audioFrame, fullClientRequest, lastAudioFrame, readServerFrame } from '../../shared/speech-frames'

interface SpeechResult { text: string; isFinal: boolean; sequence: number }
interface SpeechError { code: string; message: string }
type SpeechStatus = 'connected' | 'realtime_recording' | 'realtime_stopped' | 'closed'

interface ProxyMessage { type?: string; message?: string; result?: { text?: string }; is_final?: boolean }
interface WavReport { success: boolean; message?: string; error?: string; filePath?: string; fileSize?: number; duration?: number }

const CONNECT_LIMIT = 8000
const PIECE_LENGTH = 2000
const WAV_LIMIT = 60000

const log = logger('utils/speech-ws')

/** True where the microphone's sound can be read while it is recorded. */
export function isNativeAvailable(): boolean {
  const available = canRecord()
  log.log('[SpeechWS] 录音接口:', available)
  return available
}

/**
 * One voice input at a time: `setCallbacks`, `connect`, `sendFullClientRequest`, `startRealtimeStream`, then
 * `stopRealtimeStream`, and `close` after the final result or a time limit of the caller's own.
 */
class SpeechWS {
  isConnected = false
  isRealtimeRecording = false
  /** Number of the last audio frame of this connection; -1 after the one that ended the sound. */
  sequenceId = 0
  token = ''
  fullRequestSent = false

  onResult?: (result: SpeechResult) => void
  onPartialResult?: (result: SpeechResult) => void
  onError?: (error: SpeechError | Event) => void
  onStatus?: (status: SpeechStatus) => void
  onChunkSent?: (chunk: { sequence: number; isLast: boolean }) => void

  #socket?: Socket
  #connectLimit?: ReturnType<typeof setTimeout>
  #recorder?: Recorder
  #wavRecorder?: Recorder
  #reportWav?: (report: WavReport) => void

  /** Fails with a text; stays without an answer when it is closed before it is open. */
  connect(): Promise<void> {
    this.close()
    this.setToken(authStore.getMerchantToken() || authStore.getMemberToken() || authStore.getLegacyToken() || '')
    if (!this.token) return Promise.reject('请先登录后再使用语音识别')

    return new Promise((resolve, reject) => {
      const fail = (why: string) => {
        this.close()
        reject(why)
      }
      this.#connectLimit = setTimeout(() => fail('WebSocket连接超时(8s)'), CONNECT_LIMIT)
      this.#socket = openSocket(`${appConfig.speechWsUrl}?token=${encodeURIComponent(this.token)}`, {
        onOpen: () => {
          clearTimeout(this.#connectLimit)
          this.isConnected = true
          this.sequenceId = 0
          this.onStatus?.('connected')
          resolve()
        },
        onFail: () => fail('WebSocket连接失败'),
        onMessage: message => this.#hear(message),
        onError: event => this.onError?.(event),
        onClose: () => {
          this.close()
          this.onStatus?.('closed')
        },
      })
    })
  }

  sendFullClientRequest() {
    if (!this.isConnected) return
    this.fullRequestSent = this.#send(fullClientRequest())
  }

  sendAudioChunk(sound: Uint8Array<ArrayBuffer>, isLast = false) {
    if (!this.isConnected) return
    if (!this.fullRequestSent) this.sendFullClientRequest()
    this.sequenceId = isLast ? -1 : this.sequenceId + 1
    if (!this.#send(isLast ? lastAudioFrame(sound) : audioFrame(this.sequenceId, sound))) return
    log.log('[SpeechWS] 音频已发送:', this.sequenceId, sound.length, isLast)
    this.onChunkSent?.({ sequence: this.sequenceId, isLast })
  }

  /** The status "realtime_recording" tells that sound is being taken. */
  startRealtimeStream() {
    if (!this.isConnected) throw 'WebSocket未连接'
    if (this.isRealtimeRecording) return log.warn('[SpeechWS] 已在录音中')
    if (!this.fullRequestSent) this.sendFullClientRequest()
    this.isRealtimeRecording = true
    this.#recorder = record({
      duration: PIECE_LENGTH,
      endless: true,
      onStart: () => this.onStatus?.('realtime_recording'),
      onPiece: (sound, isLast) => {
        if (sound.length) this.sendAudioChunk(new Uint8Array(sound.buffer))
        if (!isLast) return
        this.sendEndSignal()
        this.onStatus?.('realtime_stopped')
      },
      onError: message => {
        this.isRealtimeRecording = false
        this.onError?.({ code: 'AUDIO_ERROR', message })
      },
    })
  }

  /** What was said up to now is still sent, then the end signal. The socket stays open for the final result. */
  stopRealtimeStream() {
    if (!this.isRealtimeRecording) return
    this.isRealtimeRecording = false
    this.#recorder?.stop()
  }

  sendEndSignal() {
    if (this.isConnected) this.#send(lastAudioFrame())
  }

  /** Ends everything at once; the callbacks stay set. */
  close() {
    clearTimeout(this.#connectLimit)
    this.#recorder?.cancel()
    this.#socket?.close()
    this.#recorder = this.#socket = undefined
    this.isConnected = this.isRealtimeRecording = this.fullRequestSent = false
  }

  setCallbacks(onResult?: SpeechWS['onResult'], onError?: SpeechWS['onError'], onStatus?: SpeechWS['onStatus']) {
    Object.assign(this, { onResult, onError, onStatus })
  }

  setRealtimeCallbacks(onPartialResult?: SpeechWS['onPartialResult'], onChunkSent?: SpeechWS['onChunkSent']) {
    Object.assign(this, { onPartialResult, onChunkSent })
  }

  /** Lasts until the next `connect`, which takes the token of whoever is logged in. */
  setToken(token: string) {
    this.token = token
  }

  /** A plain recording without the socket, of a minute at most. */
  startRecordWav(_options: unknown, report: (report: WavReport) => void) {
    this.#wavRecorder?.cancel()
    this.#reportWav = report
    const end = (last: WavReport) => {
      this.#wavRecorder = undefined
      this.#reportWav?.(last)
    }
    this.#wavRecorder = record({
      duration: WAV_LIMIT,
      onStart: () => report({ success: true, message: '录音已开始' }),
      onPiece: sound => end({ success: true, ...saveSound(sound) }),
      onError: error => end({ success: false, error }),
    })
  }

  stopRecordWav(report: (report: WavReport) => void) {
    if (!this.#wavRecorder) return report({ success: false, error: '未在录音' })
    this.#reportWav = report
    this.#wavRecorder.stop()
  }

  /** The report of the recording's end still follows. */
  cancelRecordWav(report: (report: WavReport) => void) {
    this.#wavRecorder?.stop()
    report({ success: true })
  }

  #send(frame: Uint8Array<ArrayBuffer>): boolean {
    const sent = this.#socket?.send(frame) ?? false
    if (!sent) log.error('[SpeechWS] 发送失败:', frame.length)
    return sent
  }

  #hear(message: string | ArrayBuffer) {
    if (typeof message === 'string') return this.#take(message, this.sequenceId)
    try {
      const frame = readServerFrame(message)
      if (frame?.type === 'result') this.#take(frame.payload, frame.sequence)
      if (frame?.type === 'error') this.#fail(`VOLC_ERROR_${frame.code}`, frame.message)
    } catch (error) {
      log.error('[SpeechWS] 解析二进制响应失败', error)
    }
  }

  #take(text: string, sequence: number) {
    let message: ProxyMessage | null
    try {
      message = JSON.parse(text)
    } catch (error) {
      return log.error('[SpeechWS] JSON解析失败:', error, text.slice(0, 200))
    }
    if (message?.type === 'error') return this.#fail('PROXY_ERROR', message.message || '语音识别服务错误')
    if (!message?.result?.text) return
    const result = { text: message.result.text, isFinal: message.is_final ?? false, sequence }
    this.onResult?.(result)
    if (!result.isFinal) this.onPartialResult?.(result)
  }

  #fail(code: string, message: string) {
    log.error('[SpeechWS] 识别错误:', code, message)
    this.onError?.({ code, message })
  }
}

/** The app's one instance. */
export default new SpeechWS()
