/** Sound as the microphone gives it: 16-bit samples, 16000 a second, one channel. */
export type Sound = Int16Array<ArrayBuffer>

export const SAMPLE_RATE = 16000
const BYTES_PER_SAMPLE = 2

/** Cuts a flow of sound into pieces of one length, without losing a sample between them. */
export class SoundCutter {
  #piece: Sound
  #filled = 0

  constructor(private readonly length: number) {
    this.#piece = new Int16Array(length)
  }

  /** Takes samples between -1 and 1, and gives the pieces that they complete. */
  add(samples: Float32Array): Sound[] {
    const complete: Sound[] = []
    for (const sample of samples) {
      this.#piece[this.#filled++] = Math.round(Math.max(-1, Math.min(1, sample)) * 0x7fff)
      if (this.#filled === this.length) complete.push(this.rest())
    }
    return complete
  }

  /** The piece as far as it has come; the next one begins. */
  rest(): Sound {
    const piece = this.#piece.slice(0, this.#filled)
    this.#piece = new Int16Array(this.length)
    this.#filled = 0
    return piece
  }
}

/** The sound as a WAV file. */
export function wavFile(sound: Sound): Blob {
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, word: string) => [...word].forEach((char, i) => header.setUint8(at + i, char.charCodeAt(0)))
  const number = (at: number, value: number) => header.setUint32(at, value, true)
  const short = (at: number, value: number) => header.setUint16(at, value, true)

  text(0, 'RIFF')
  number(4, 36 + sound.byteLength)
  text(8, 'WAVEfmt ')
  number(16, 16)
  short(20, 1) // plain samples
  short(22, 1) // one channel
  number(24, SAMPLE_RATE)
  number(28, SAMPLE_RATE * BYTES_PER_SAMPLE)
  short(32, BYTES_PER_SAMPLE)
  short(34, BYTES_PER_SAMPLE * 8)
  text(36, 'data')
  number(40, sound.byteLength)
  return new Blob([header, sound], { type: 'audio/wav' })
}
