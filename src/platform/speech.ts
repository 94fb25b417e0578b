import { writeLog } from './log'

/** The phone's own voice. A new text interrupts the one before it. */
export interface SpeechEngine {
  /** True once the engine has begun to speak. */
  speak: (text: string) => Promise<boolean>
}

const VOICES_WITHIN = 2000
const BEGINS_WITHIN = 5000

/** Starts the speech engine; a phone without one, or without any voice, has none to give. */
export async function startSpeechEngine(): Promise<SpeechEngine | undefined> {
  if (typeof speechSynthesis === 'undefined') return undefined
  const voices = await findVoices()
  if (!voices.length) return undefined
  const chinese = voices.find(({ lang }) => /^zh[-_]CN/i.test(lang)) ?? voices.find(({ lang }) => /^(zh|cmn)/i.test(lang))
  if (!chinese) writeLog('warn', 'at platform/speech', 'No Chinese voice: the default one speaks.')
  return { speak: text => speak(text, chinese) }
}

/** The browser loads its voices when they are first asked for. */
async function findVoices(): Promise<SpeechSynthesisVoice[]> {
  if (!speechSynthesis.getVoices().length) {
    await new Promise(resolve => {
      speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
      setTimeout(resolve, VOICES_WITHIN)
    })
  }
  return speechSynthesis.getVoices()
}

function speak(text: string, voice?: SpeechSynthesisVoice): Promise<boolean> {
  const utterance = new SpeechSynthesisUtterance(text)
  utterance.lang = 'zh-CN'
  if (voice) utterance.voice = voice
  return new Promise(resolve => {
    utterance.onstart = () => resolve(true)
    utterance.onerror = () => resolve(false)
    setTimeout(() => resolve(false), BEGINS_WITHIN)
    speechSynthesis.cancel()
    speechSynthesis.speak(utterance)
  })
}
