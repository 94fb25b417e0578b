/** Hears speech, in a process of its own: the recogniser blocks while it works, and a model that doesn't fit ends the whole process. */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import sherpa, { type Phrase, type Recogniser } from 'sherpa-onnx-node'
import { soundFormat } from '../../../src/shared/speech-frames'
import { doJobs } from '../../core/child-jobs'
import { spellNames } from './spelling'

/** What shall be listened with, and the names that are likely to be said, one in each line. */
export interface Model { folder: string; names: string }
/** A stretch of a phrase, as 16-bit samples. The first one brings the model. */
export interface Stretch { phrase: number; model?: Model; sound: Uint8Array; isLast: boolean }

const sampleRate = soundFormat.rate
/** A word is known only when something has followed it. */
const TAIL = new Float32Array(0.66 * sampleRate)

let recogniser: Recogniser | undefined
/** What was listened to least lately comes first. */
const phrases = new Map<number, Phrase>()
/** Each holds the model's memory of it, and one that is refused in its middle never ends. */
const MOST_PHRASES = 50

doJobs(({ phrase: id, model, sound, isLast }: Stretch): string => {
  if (model) recogniser ??= open(model)
  // One that broke in the middle of a phrase has forgotten how it began.
  if (!recogniser || !model && !phrases.has(id)) throw new Error('The beginning of this phrase is lost.')
  const phrase = phrases.get(id) ?? recogniser.createStream()
  phrases.delete(id)
  phrases.set(id, phrase)
  if (phrases.size > MOST_PHRASES) phrases.delete(phrases.keys().next().value!)

  // A copy begins where 16-bit samples may begin.
  const samples = Float32Array.from(new Int16Array(Uint8Array.from(sound).buffer), sample => sample / 0x8000)
  phrase.acceptWaveform({ sampleRate, samples })
  if (isLast) {
    phrases.delete(id)
    phrase.acceptWaveform({ sampleRate, samples: TAIL })
    phrase.inputFinished()
  }
  while (recogniser.isReady(phrase)) recogniser.decode(phrase)
  return recogniser.getResult(phrase).text.trim()
})

function open({ folder, names }: Model): Recogniser {
  // In this order the small int8 files come before the full ones.
  const files = readdirSync(folder).filter(name => name.endsWith('.onnx')).sort()
  const file = (start: string) => {
    const name = files.find(name => name.startsWith(start))
    return name && `${folder}/${name}`
  }
  const tokens = `${folder}/tokens.txt`
  const encoder = file('encoder')
  // Only this kind can be told names.
  const spelt = encoder && spellNames(names, readFileSync(tokens, 'utf8'))
  const scratch = mkdtempSync(`${tmpdir()}/speech-`)
  const bpeVocab = `${scratch}/pieces`
  writeFileSync(bpeVocab, spelt && spelt.pieces || '')
  try {
    return new sherpa.OnlineRecognizer({
      featConfig: { sampleRate, featureDim: 80 },
      modelConfig: {
        ...encoder ? { transducer: { encoder, decoder: file('decoder'), joiner: file('joiner') } } : { zipformer2Ctc: { model: file('') } },
        tokens,
        numThreads: 1,
        ...spelt && { modelingUnit: spelt.unit, bpeVocab: spelt.pieces && bpeVocab },
      },
      ...spelt && { decodingMethod: 'modified_beam_search', hotwordsBuf: spelt.names, hotwordsBufSize: Buffer.byteLength(spelt.names), hotwordsScore: 1.5 },
    })
  } finally {
    rmSync(scratch, { recursive: true })
  }
}
