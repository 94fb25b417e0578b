/**
 * Speaking instead of typing: while the button is held the phone listens, and when it is let go the text comes.
 *
 *     const voice = useHoldToTalk({ mode: 'record', onText: text => { input.value = text }, onFailure: toastIt })
 *
 *     <VoiceLine v-if="voice.state !== 'idle'" :voice />
 *     <HoldToTalk :voice aria-label="按住说话">🎙</HoldToTalk>
 */
import { onScopeDispose, reactive } from 'vue'
import { onHide } from '@/platform/page'
import { vibrate } from '@/platform/system'
import { apiEndpoints } from '@/shared/endpoints'
import { ui } from '@/utils/ui'
import { HTTPVoice, type HTTPVoiceOptions, type VoiceRecogniser } from '@/utils/voice/http-voice'
import type { StreamVoice } from '@/utils/voice/stream-voice'

/** How a phrase is heard: word by word while it is spoken, or as a whole after it was recorded. */
type Hearing = 'stream' | 'record'

interface HoldToTalkOptions {
  /** 'stream' falls back to recording when the socket fails. */
  mode: Hearing
  /** Who speaks; by default a resident. */
  as?: 'member' | 'merchant'
  /** The whole phrase, trimmed and never empty. */
  onText: (text: string, by: Hearing) => void
  /** What was heard up to now, while it is spoken; `voice.liveText` holds the same. */
  onPartial?: (text: string) => void
  /** Why no text comes, in words for the user; without `heard` there was no microphone. A cancelled phrase fails silently. */
  onFailure?: (message: string, by: Hearing, heard: boolean) => void
}

const uploads: Record<'member' | 'merchant', HTTPVoiceOptions> = {
  member: { endpoint: apiEndpoints.voiceRecognize, tokenKey: 'token' },
  merchant: { endpoint: apiEndpoints.voiceMerchantRecognize, tokenKey: 'merchantToken' },
}

/** A shorter press was a tap. */
const SHORTEST = 300

export type HoldToTalk = ReturnType<typeof useHoldToTalk>

export function useHoldToTalk({ mode, as = 'member', onText, onPartial, onFailure }: HoldToTalkOptions) {
  const voice = reactive({
    /** Asking is the time until sound is taken, recognising the time from the release to the text. */
    state: 'idle' as 'idle' | 'asking' | 'recording' | 'recognising',
    liveText: '',
    /** The finger has slid away: lifting it now cancels. */
    away: false,
    press,
    slide(away: boolean) { voice.away = away && voice.state !== 'idle' },
    release,
    cancel,
  })
  let recogniser: VoiceRecogniser | undefined
  let pressedAt = 0

  // Loaded with the page that wants it; until it has come a phrase is recorded.
  let streamed: typeof StreamVoice | undefined
  if (mode === 'stream') void import('@/utils/voice/stream-voice').then(module => { streamed = module.StreamVoice }, () => {})

  onHide(cancel)
  onScopeDispose(cancel)

  function press() {
    if (voice.state !== 'idle') return
    pressedAt = Date.now()
    listen(streamed ? 'stream' : 'record')
  }

  function listen(by: Hearing) {
    voice.state = 'asking'
    voice.liveText = ''
    const events = {
      onStart() {
        voice.state = 'recording'
        vibrate('medium')
      },
      onStop() { voice.state = 'recognising' },
      onResult(text: string) {
        end()
        if (text.trim()) onText(text.trim(), by)
      },
      onError(message: string) {
        if (by === 'stream' && voice.state !== 'recognising') return listen('record')
        const heard = voice.state !== 'asking'
        end()
        onFailure?.(message, by, heard)
      },
      onPartial(text: string) {
        voice.liveText = text
        onPartial?.(text)
      },
    }
    recogniser = by === 'stream' && streamed ? streamed(events) : HTTPVoice({ ...events, ...uploads[as] })
    recogniser.start()
  }

  function release() {
    const isTap = Date.now() - pressedAt < SHORTEST
    if (isTap && voice.state !== 'idle') ui.showToast('按住说话')
    if (voice.state === 'asking' || voice.away || isTap) return cancel()
    if (voice.state !== 'recording') return
    vibrate('heavy')
    voice.state = 'recognising'
    recogniser?.stop()
  }

  function cancel() {
    recogniser?.cancel()
    end()
  }

  function end() {
    recogniser = undefined
    voice.state = 'idle'
    voice.liveText = ''
    voice.away = false
  }

  return voice
}
