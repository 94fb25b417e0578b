/** Hears phrases by the model in the settings: stretch by stretch, in the child process of `ear.ts`. */
import { soundFormat } from '../../../src/shared/speech-frames'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { type Backend, Refusal, refuse } from '../../core/call'
import { inChild } from '../../core/child-process'
import type { Store } from '../../core/store'
import { dayOf, MINUTE } from '../../core/town-time'
import type { Model, Stretch } from './ear'

declare module '../../core/call' {
  interface Settings {
    /** The folder of the model that hears speech; without it nobody is heard. */
    speech?: string
  }
}

/** In bytes. */
const SECOND = 2 * soundFormat.rate
/** A phone records a minute at most; the rest is for clocks that don't quite agree. */
const LONGEST = 65 * SECOND
/** After each stretch it's the others' turn. */
const STRETCH = 2 * SECOND

/** Who has spoken is likely to do so again, and shall not wait for the model. */
const REST = 10 * MINUTE

/** Of all phrases together, in bytes: a socket takes sound faster than anybody hears it. */
const MOST_WAITING = 60 * 1024 * 1024
let waiting = 0

/** Takes what was said since the last time, and gives all that was heard of the phrase. */
export type Hear = (sound: Uint8Array, isLast: boolean) => Promise<string>

interface Ear { day: string; hear: (stretch: Stretch) => Promise<string>; model: Model }
const ears = new WeakMap<Store, Ear>()
let phrases = 0

/** The recogniser can be told names only when it starts: so there is a new one each day. */
function earOf({ store, settings }: Backend): Ear {
  const folder = settings.speech ?? refuse('识别服务暂不可用')
  const day = dayOf()
  const known = ears.get(store)
  if (known?.day === day) return known
  const names = [...store.kept(shops), ...store.kept(products, { onSale: true })].map(({ name }) => name).join('\n')
  const ear = { day, hear: inChild<Stretch, string>(new URL('./ear.ts', import.meta.url), REST), model: { folder, names } }
  ears.set(store, ear)
  return ear
}

/** Begins a phrase. The recogniser gets ready meanwhile. */
export function openPhrase(backend: Backend): Hear {
  const { hear, model } = earOf(backend)
  const phrase = ++phrases
  let length = 0
  let heard = hear({ phrase, model, sound: new Uint8Array(), isLast: false })
  // A fault is told to whoever asks for the words.
  heard.catch(() => {})

  async function listen(sound: Uint8Array, isLast: boolean): Promise<string> {
    length += sound.length
    if (length > LONGEST) refuse('录音过长，请在一分钟内说完')
    if (waiting + sound.length > MOST_WAITING) refuse('现在使用的人较多，请稍后再试')
    waiting += sound.length
    try {
      await heard
      let at = 0
      for (; at + STRETCH < sound.length; at += STRETCH) await hear({ phrase, sound: sound.subarray(at, at + STRETCH), isLast: false })
      return await hear({ phrase, sound: sound.subarray(at), isLast })
    } finally {
      waiting -= sound.length
    }
  }

  return (sound, isLast) => heard = listen(sound, isLast).catch(error => {
    if (error instanceof Refusal) throw error
    console.error('语音识别出错：', error)
    refuse('识别服务暂不可用')
  })
}
