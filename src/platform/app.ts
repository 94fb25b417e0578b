/** The app's own life: the window's visibility is its foreground and background. */
import { showPage, topPage } from './navigation'
import { runHooks } from './page'

export interface AppLife { onLaunch: () => void; onShow: () => void; onHide: () => void }

export function startAppLife(app: AppLife) {
  app.onLaunch()
  app.onShow()
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) {
      runHooks(topPage(), 'hide')
      app.onHide()
    } else {
      app.onShow()
      showPage(topPage())
    }
  })
}
