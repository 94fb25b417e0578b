/**
 * A speech model that hears tones: each character that it knows is a pitch. It has the kind and the files of a real one that hears
 * while one speaks, in some kilobytes; `sing` makes the sound that it understands. The same pitch twice running is heard once.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { SAMPLE_RATE, type Sound } from '../src/platform/sound'

/** From low to high. Two characters of one pitch sound alike: which was meant, only a name can tell. */
const pitches = ['附', '近', '有', '什', '么', '好', '吃', '的', '一', '杯', '热', '奶', '茶查']

const characters = pitches.flatMap((alike, pitch) => Array.from(alike, character => ({ character, pitch })))
const pitchOf = (character: string) => pitches.findIndex(alike => alike.includes(character))

/** What the model gets: the energies of sound in bands that lie evenly on the mel scale, 100 times a second. */
const BANDS = 80
const STRETCH = 32
const bandOf = (pitch: number) => 20 + 3 * pitch
const mel = (hertz: number) => 1127 * Math.log(1 + hertz / 700)
const hertzOf = (pitch: number) => 700 * (Math.exp((mel(20) + (bandOf(pitch) + 1) * (mel(7600) - mel(20)) / (BANDS + 1)) / 1127) - 1)
/** Only a tone has more energy than this in its band, and no click where a busy machine breaks the sound off for a moment. */
const QUIET = 5

/** A fifth of a second for each character, silence for those that have no pitch. */
export function sing(text: string): Sound {
  const length = SAMPLE_RATE / 5
  return Int16Array.from({ length: text.length * length }, (_, i) => {
    const pitch = pitchOf(text[Math.floor(i / length)])
    return pitch < 0 ? 0 : 15000 * Math.sin(2 * Math.PI * hertzOf(pitch) * i / SAMPLE_RATE)
  })
}

/** Gives its folder. `spell` tells how the model writes a character. */
export function toneModel(spell = (character: string) => character): string {
  const folder = mkdtempSync(`${tmpdir()}/tones-`)
  const tokens = [undefined, ...characters]
  const count = tokens.length
  const memories = ['h', 'c']
  writeFileSync(`${folder}/tokens.txt`, tokens.map((token, i) => `${token ? spell(token.character) : '<blk>'} ${i}\n`).join(''))

  // How loud each character's pitch is, 25 times a second.
  writeFileSync(`${folder}/encoder.onnx`, network(
    { model_type: 'lstm', num_encoder_layers: 1, T: STRETCH, decode_chunk_len: STRETCH, rnn_hidden_size: 1, d_model: 1 },
    step('MatMul', ['every_fourth', 'x'], 'some'), step('MatMul', ['some', 'bands'], 'energies'), step('Add', ['energies', 'quiet'], 'encoder_out'),
    ...memories.map(name => step('Identity', [name], `next_${name}`)),
    matrix('every_fourth', STRETCH / 4, STRETCH, (to, from) => Number(from === 4 * to)),
    matrix('bands', BANDS, count, (band, i) => Number(band === bandOf(tokens[i]?.pitch ?? NaN))),
    matrix('quiet', 1, count, (_, i) => tokens[i] ? -QUIET : 0),
    goesIn('x', ['N', STRETCH, BANDS]), ...memories.map(name => goesIn(name, [1, 'N', 1])),
    comesOut('encoder_out', ['N', STRETCH / 4, count]), ...memories.map(name => comesOut(`next_${name}`, [1, 'N', 1])),
  ))
  // What was heard last isn't heard again while its tone goes on.
  writeFileSync(`${folder}/decoder.onnx`, network(
    { vocab_size: count, context_size: 1 },
    step('Gather', ['heard', 'y'], 'each'), step('Flatten', ['each'], 'decoder_out'),
    matrix('heard', count, count, (last, i) => tokens[last] && tokens[last].pitch === tokens[i]?.pitch ? -99 : 0),
    goesIn('y', ['N', 1], INTEGER), comesOut('decoder_out', ['N', count]),
  ))
  writeFileSync(`${folder}/joiner.onnx`, network(
    { joiner_dim: count },
    step('Add', ['encoder_out', 'decoder_out'], 'logit'),
    goesIn('encoder_out', ['N', count]), goesIn('decoder_out', ['N', count]), comesOut('logit', ['N', count]),
  ))
  return folder
}

// The form of such files: protocol buffers, as far as a network of this size needs them.
const size = (n: number): number[] => n < 128 ? [n] : [n & 127 | 128, ...size(n >>> 7)]
const number = (field: number, n: number) => Buffer.from([...size(field << 3), ...size(n)])
const record = (field: number, ...parts: (string | Buffer)[]) => {
  const body = Buffer.concat(parts.map(part => Buffer.from(part as string)))
  return Buffer.concat([Buffer.from([...size(field << 3 | 2), ...size(body.length)]), body])
}

const DECIMAL = 1
const INTEGER = 7
const network = (about: Record<string, string | number>, ...parts: Buffer[]) => Buffer.concat([
  number(1, 8), record(7, record(2, 'tones'), ...parts), record(8, record(1, ''), number(2, 13)),
  ...Object.entries(about).map(([name, value]) => record(14, record(1, name), record(2, String(value)))),
])
const step = (type: string, takes: string[], gives: string) => record(1, ...takes.map(name => record(1, name)), record(2, gives), record(4, type))
const matrix = (name: string, rows: number, columns: number, at: (row: number, column: number) => number) => record(
  5, number(1, rows), number(1, columns), number(2, DECIMAL), record(8, name),
  record(9, Buffer.from(Float32Array.from({ length: rows * columns }, (_, i) => at(Math.floor(i / columns), i % columns)).buffer)),
)
const value = (field: number, name: string, shape: (string | number)[], type: number) => record(field, record(1, name), record(2, record(1, number(1, type), record(
  2, ...shape.map(length => record(1, typeof length === 'number' ? number(1, length) : record(2, length))),
))))
const goesIn = (name: string, shape: (string | number)[], type = DECIMAL) => value(11, name, shape, type)
const comesOut = (name: string, shape: (string | number)[], type = DECIMAL) => value(12, name, shape, type)
