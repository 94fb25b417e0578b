/** Stands in for the recorder where there is no browser: hears what a test says. */
import type { Recorder, RecorderOptions, SoundFile } from '../src/platform/recorder'
import { SAMPLE_RATE, type Sound, wavFile } from '../src/platform/sound'

export const microphone = {
  recordings: 0,
  /** Fills a piece while the recording goes on. */
  say: (_sound: Sound) => {},
  /** What the last piece holds when the recording is stopped. */
  rest: new Int16Array() as Sound,
}

export const silence: Sound = new Int16Array(SAMPLE_RATE)

export function record({ onStart, onPiece }: RecorderOptions): Recorder {
  microphone.recordings++
  microphone.say = sound => onPiece(sound, false)
  onStart?.()
  return { stop: () => onPiece(microphone.rest, true), cancel: () => {} }
}

export const canRecord = () => true
export const saveSound = (sound: Sound): SoundFile =>
  ({ filePath: URL.createObjectURL(wavFile(sound)), fileSize: sound.byteLength + 44, duration: 0 })
export const deleteSound = () => {}
