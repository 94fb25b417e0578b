export interface Player {
  /** Plays to the end, or until the player is released. Fails when the sound can't be loaded, played, or stands still. */
  play: (url: string) => Promise<void>
  release: () => void
}

const STANDS_STILL_AFTER = 5000

/** Plays one sound at a time. */
export function createPlayer(volume = 1): Player {
  const audio = new Audio()
  audio.volume = volume
  let stop = () => {}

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
    stop()
    audio.pause()
    audio.removeAttribute('src')
    audio.load()
  }

  return { play, release }
}
