import { openPanel } from './dialogs'

/**
 * The text of a QR or bar code, from the camera, a picture or the keyboard.
 * None when the user gave up or the scanner didn't come; whoever asked says so.
 */
export async function scanCode(): Promise<string | undefined> {
  const panel = await import('./panels/ScannerPanel.vue').catch(error => console.error('[platform] the scanner did not come:', error))
  return panel ? openPanel<string>(async () => panel) : undefined
}
