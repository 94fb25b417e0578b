/** The app's own life: the window's visibility is its foreground and background. */
import { emit } from './events'
import { showPage, topPage } from './navigation'
import { runHooks } from './page'
import { isPicking } from './pictures'
import { prepareSound } from './player'
import { dropStrayTaps } from './stray-taps'
import { keepAppOnPhone } from './system'
import { noteTaps } from './tapped'

export interface AppLife { onLaunch: () => void; onShow: () => void; onHide: () => void }

/** What had been given up may go on. */
export const APP_SHOWN = 'app-shown'
export const NETWORK_RETURNED = 'network-returned'
/** What still looks open no longer is. */
export const NETWORK_LOST = 'network-lost'

/** The first pages have the line for themselves, in ms. */
const KEPT_AFTER = 5000

export function startAppLife(app: AppLife) {
  let isAway = false
  dropStrayTaps()
  noteTaps()
  prepareSound()
  app.onLaunch()
  app.onShow()
  setTimeout(keepAppOnPhone, KEPT_AFTER)
  addEventListener('online', () => emit(NETWORK_RETURNED))
  addEventListener('offline', () => emit(NETWORK_LOST))
  document.addEventListener('visibilitychange', () => {
    // Choosing a photo is no leaving of the app.
    if (document.hidden === isAway || document.hidden && isPicking()) return
    isAway = document.hidden
    if (isAway) {
      runHooks(topPage(), 'hide')
      app.onHide()
    } else {
      app.onShow()
      showPage(topPage())
      emit(APP_SHOWN)
      void keepAppOnPhone()
    }
  })
}
