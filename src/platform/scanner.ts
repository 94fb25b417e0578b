import { openPanel } from './dialogs'

/** The text of a QR or bar code, from the camera, a picture or the keyboard; none when the user gave up or the scanner failed. */
export const scanCode = (): Promise<string | undefined> =>
  openPanel<string>(() => import('./panels/ScannerPanel.vue')).catch(() => undefined)
