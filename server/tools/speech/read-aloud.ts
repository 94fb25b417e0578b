/** Reads a text aloud where the machine has the speech synthesiser espeak-ng; elsewhere it says that it can't. */
import { amountInWords } from '../../../src/shared/spoken-amount'
import { type Call, Refusal, refuse } from '../../core/call'
import { inChild } from '../../core/child-process'
import type { Speech } from './voice'

const LONGEST_TEXT = 200

export type Spoken = Uint8Array<ArrayBuffer>
const speak = inChild<Speech, Spoken>(new URL('./voice.ts', import.meta.url))

export async function synthesise(call: Call<{ tex: string; spd?: number; pit?: number; vol?: number }>): Promise<Spoken> {
  const text = call.text('tex') || refuse('缺少文字')
  if (text.length > LONGEST_TEXT) refuse('文字过长')
  const said = text.replace(/(\d+(\.\d+)?)元/g, (_, yuan) => amountInWords(Number(yuan)))
  return speak({ text: said, manner: mannerOf(call) }).catch(error => { throw error instanceof Refusal ? error : new Refusal('本机没有语音合成，无法朗读') })
}

/** Speed and pitch are asked for from 0 to 9, volume up to 15. */
function mannerOf(call: Call<{ spd?: number; pit?: number; vol?: number }>): string[] {
  const asked = (name: 'spd' | 'pit' | 'vol', usual: number) => Math.min(15, Math.max(0, Math.round(call.number(name) ?? usual)))
  return ['-s', 105 + 15 * asked('spd', 5), '-p', 10 * asked('pit', 5), '-a', 12 * asked('vol', 15)].map(String)
}
