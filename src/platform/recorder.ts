import { SAMPLE_RATE, type Sound, SoundCutter, wavFile } from './sound'

export interface RecorderOptions {
  /** The length of a piece, in ms. */
  duration: number
  /** Goes on with the next piece until it is stopped; otherwise the first full piece ends the recording. */
  endless?: boolean
  /** Sound is being taken: the permission was given, the microphone is open. */
  onStart?: () => void
  onPiece: (sound: Sound, isLast: boolean) => void
  /** Says why there is no recording, or no more of it. */
  onError: (why: string) => void
}

export interface Recorder {
  /** Ends the recording; what it took up to now comes as the last piece, which is empty when it hadn't begun. */
  stop: () => void
  /** Ends it, even while the permission is being asked; nothing more comes from it. */
  cancel: () => void
}

export interface SoundFile { filePath: string; fileSize: number; duration: number }

const REFUSED = '请授权麦克风权限'
const FAILED = '录音失败，请检查麦克风权限'

/** The last sound is still on its way through the device when the finger lifts. */
const TAIL = 100

export const canRecord = () => Boolean(navigator.mediaDevices) && 'AudioWorkletNode' in globalThis

export function record({ duration, endless = false, onStart, onPiece, onError }: RecorderOptions): Recorder {
  const cutter = new SoundCutter(duration * SAMPLE_RATE / 1000)
  let closeMicrophone: (() => void) | undefined
  let over = false

  function end() {
    if (over) return
    over = true
    closeMicrophone?.()
  }
  function finish(sound: Sound) {
    end()
    onPiece(sound, true)
  }
  function fail(why: string) {
    if (over) return
    end()
    onError(why)
  }
  function take(samples: Float32Array) {
    if (over) return
    for (const piece of cutter.add(samples)) {
      if (!endless) return finish(piece)
      onPiece(piece, false)
    }
  }

  openMicrophone(take, () => fail(FAILED)).then(close => {
    closeMicrophone = close
    if (over) close()
    else onStart?.()
  }, error => fail(error instanceof DOMException && error.name === 'NotAllowedError' ? REFUSED : FAILED))

  return {
    stop: () => void setTimeout(() => { if (!over) finish(cutter.rest()) }, TAIL),
    cancel: end,
  }
}

/** Keeps a sound as a local WAV file, until `deleteSound`. */
export function saveSound(sound: Sound): SoundFile {
  const file = wavFile(sound)
  return { filePath: URL.createObjectURL(file), fileSize: file.size, duration: sound.length * 1000 / SAMPLE_RATE }
}

export const deleteSound = ({ filePath }: SoundFile) => URL.revokeObjectURL(filePath)

/** Gives what closes it again. */
async function openMicrophone(onSamples: (samples: Float32Array) => void, onLost: () => void): Promise<() => void> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } })
  let context: AudioContext | undefined
  const close = () => {
    stream.getTracks().forEach(track => track.stop())
    void context?.close()
  }
  try {
    context = new AudioContext({ sampleRate: SAMPLE_RATE })
    await context.audioWorklet.addModule(new URL('./microphone-tap.js', import.meta.url))
    const tap = new AudioWorkletNode(context, 'microphone-tap', { numberOfOutputs: 0, channelCount: 1, channelCountMode: 'explicit' })
    tap.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSamples(data)
    context.createMediaStreamSource(stream).connect(tap)
    stream.getTracks().forEach(track => { track.onended = onLost })
    return close
  } catch (error) {
    close()
    throw error
  }
}
