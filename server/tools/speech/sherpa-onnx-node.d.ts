/** The package comes without types; these are the calls that the backend uses. */
declare module 'sherpa-onnx-node' {
  export interface Phrase {
    acceptWaveform: (sound: { sampleRate: number; samples: Float32Array }) => void
    inputFinished: () => void
  }
  export interface Recogniser {
    createStream: () => Phrase
    isReady: (phrase: Phrase) => boolean
    decode: (phrase: Phrase) => void
    getResult: (phrase: Phrase) => { text: string }
  }
  const sherpa: { OnlineRecognizer: new (config: object) => Recogniser }
  export default sherpa
}
