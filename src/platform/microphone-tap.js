// Runs beside the page, in the sound system: hands over every stretch of samples as it comes.
registerProcessor('microphone-tap', class extends AudioWorkletProcessor {
  process([[samples]]) {
    if (samples) this.port.postMessage(samples)
    return true
  }
})
