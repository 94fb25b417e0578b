import { onHide, onShow, onUnload } from './page'

/** The phone doesn't fall asleep while the calling page is in sight. */
export function keepAwake() {
  let lock: Promise<WakeLockSentinel | undefined> | undefined
  const letSleep = () => {
    void lock?.then(held => held?.release())
    lock = undefined
  }
  // The phone takes it back whenever the app is left.
  onShow(() => {
    letSleep()
    lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  })
  onHide(letSleep)
  onUnload(letSleep)
}
