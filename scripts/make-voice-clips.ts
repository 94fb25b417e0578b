/**
 * Records the clips of the payment announcements with a synthesised Mandarin voice.
 * `npx tsx scripts/make-voice-clips.ts` needs espeak-ng and ffmpeg; the clips belong to the project, so it runs only to change them.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, rmSync } from 'node:fs'
import { amountInWords, amountTokens, recordedAmounts, words } from '../src/shared/spoken-amount'

const folder = 'public/static/voice'
const trimStart = 'silenceremove=start_periods=1:start_threshold=-50dB'
/** No silence around the word, and loud enough for a shop. */
const sound = `${trimStart},areverse,${trimStart},areverse,acompressor=threshold=-20dB:ratio=4:makeup=10dB,alimiter=limit=0.9:level=false,aresample=16000`

function record(file: string, text: string) {
  const wav = execFileSync('espeak-ng', ['-v', 'cmn-latn-pinyin', '-s', '180', '-p', '55', '--stdout', text])
  const mp3 = ['-ac', '1', '-b:a', '24k', '-map_metadata', '-1', `${folder}/${file}.mp3`]
  execFileSync('ffmpeg', ['-loglevel', 'error', '-i', '-', '-af', sound, ...mp3], { input: wav })
}

rmSync(folder, { recursive: true, force: true })
for (const name of ['preset', 'amount']) mkdirSync(`${folder}/${name}`, { recursive: true })

record('preset/wechat', '微信收款')
record('preset/alipay', '支付宝收款')
for (const token of amountTokens) record(`preset/${token}`, words[token])
for (const amount of recordedAmounts) record(`amount/amount_${amount}`, amountInWords(amount))
