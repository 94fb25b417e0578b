import { setClipboard } from '@/platform/system'
import { ui } from './ui'

/** Copies a text and says so. */
export async function copyText(text: string, said = '已复制') {
  try {
    await setClipboard(text)
    ui.showToast(said, { icon: 'success' })
  } catch {
    ui.showToast('复制失败，请长按文字复制')
  }
}
