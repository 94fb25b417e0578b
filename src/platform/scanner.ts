import { openPanel } from './dialogs'

/** The text of a QR or bar code, from the camera, a picture or the keyboard; none when the user gave up. Fails with a text when the scanner doesn't come. */
export async function scanCode(): Promise<string | undefined> {
  const panel = await import('./panels/ScannerPanel.vue').catch(error => {
    console.error('[platform] the scanner did not come:', error)
    throw '扫码失败，请检查网络'
  })
  return openPanel<string>(async () => panel)
}
