/** Reads a text aloud where the machine has the speech synthesiser espeak-ng; elsewhere it says that it can't. */
import { execFile } from 'node:child_process'
import { amountInWords } from '../../../src/shared/spoken-amount'
import { type Call, Refusal, refuse } from '../../core/call'

const LONGEST_TEXT = 200

export type Spoken = Uint8Array<ArrayBuffer>

export async function synthesise(call: Call<{ tex: string; spd?: number; pit?: number; vol?: number }>): Promise<Spoken> {
  const text = call.text('tex') || refuse('缺少文字')
  if (text.length > LONGEST_TEXT) refuse('文字过长')
  return speak(text.replace(/(\d+(\.\d+)?)元/g, (_, yuan) => amountInWords(Number(yuan))), voiceOf(call))
}

/** Speed and pitch are asked for from 0 to 9, volume up to 15. */
function voiceOf(call: Call<{ spd?: number; pit?: number; vol?: number }>): string[] {
  const asked = (name: 'spd' | 'pit' | 'vol', usual: number) => Math.min(15, Math.max(0, Math.round(call.number(name) ?? usual)))
  return ['-s', 105 + 15 * asked('spd', 5), '-p', 10 * asked('pit', 5), '-a', 12 * asked('vol', 15)].map(String)
}

function speak(text: string, voice: string[]): Promise<Spoken> {
  return new Promise((resolve, reject) => {
    const program = execFile(
      'espeak-ng', ['-v', 'cmn-latn-pinyin', ...voice, '--stdin', '--stdout'],
      { encoding: 'buffer', maxBuffer: 20 * 1024 * 1024, timeout: 10000 },
      (error, sound) => error ? reject(new Refusal('本机没有语音合成，无法朗读')) : resolve(new Uint8Array(sound)),
    )
    // A program that isn't there can't read; the callback tells.
    program.stdin?.on('error', () => {})
    program.stdin?.end(text)
  })
}
