import { openPanel } from './dialogs'

/** The text of a QR or bar code, from the camera, a picture or the keyboard; none when the user gave up or the scanner didn't open. */
export const scanCode = () => openPanel<string>(() => import('./panels/ScannerPanel.vue'))
