import { readonly, ref } from 'vue'

export interface Player {
  /** Plays to the end, or until the player is released. Fails when the sound can't be loaded, played, or stands still. */
  play: (url: string) => Promise<void>
  release: () => void
}

const STANDS_STILL_AFTER = 5000

/**
 * Nothing sounds by itself before the first tap. An iPhone goes further: it plays only through elements that a tap has loaded once.
 * So the first tap prepares as many as sound at the same time, and they are used again and again.
 */
const AT_ONCE = 4
const rested: HTMLAudioElement[] = []
const tapped = ref(false)
/** False until somebody has tapped the app since it was loaded. */
export const maySound = readonly(tapped)

export function prepareSound() {
  document.addEventListener('click', () => {
    tapped.value = true
    for (let made = 0; made < AT_ONCE; made++) {
      const audio = new Audio()
      audio.load()
      rested.push(audio)
    }
  }, { capture: true, once: true })
}

/** Plays one sound at a time. */
export function createPlayer(volume = 1): Player {
  const prepared = rested.pop()
  const audio = prepared ?? new Audio()
  audio.volume = volume
  let stop = () => {}
  let isReleased = false

  function play(url: string) {
    return new Promise<void>((resolve, reject) => {
      let patience: ReturnType<typeof setTimeout>
      const waitOn = () => {
        clearTimeout(patience)
        patience = setTimeout(() => end(new Error('播放没有响应')), STANDS_STILL_AFTER)
      }
      const end = (fault?: unknown) => {
        clearTimeout(patience)
        audio.ontimeupdate = audio.onended = audio.onerror = null
        if (fault) reject(fault)
        else resolve()
      }
      stop = end
      audio.ontimeupdate = waitOn
      audio.onended = () => end()
      audio.onerror = () => end(new Error(audio.error?.message || '音频无法播放'))
      audio.src = url
      waitOn()
      audio.play().catch(end)
    })
  }

  function release() {
    if (isReleased) return
    isReleased = true
    stop()
    audio.pause()
    audio.removeAttribute('src')
    audio.load()
    if (prepared) rested.push(prepared)
  }

  return { play, release }
}
