/** Finds the dialog of the page on top and drives it; a page without one gets the phone's own. */
import type { CyberAction, CyberModalInstance, CyberModalOptions } from '@/components/CyberModal.vue'
import * as phone from '@/platform/dialogs'
import { topPage } from '@/platform/navigation'

export const getCyberModal = () => topPage()?.refs.cyberModal as CyberModalInstance | undefined

export function cyberToast(message: unknown, icon = '', duration = 2000) {
  const content = String(message ?? '').trim()
  if (!content) return
  const modal = getCyberModal()
  if (modal) modal.show({ type: 'toast', content, icon, duration, showClose: false, maskClosable: false })
  else phone.showToast({ title: content, icon: 'none', duration })
}

/** Resolves true when the user confirms; rejects with false when he doesn't. */
export async function cyberConfirm(
  content: unknown, title = '', options: Pick<CyberModalOptions, 'confirmText' | 'cancelText'> = {},
): Promise<true> {
  const modal = getCyberModal()
  const text = String(content ?? '')
  const confirmed = modal
    ? await modal.ask({ type: 'confirm', title, content: text, confirmText: options.confirmText ?? '确认', cancelText: options.cancelText, maskClosable: false })
    : await phone.showModal({ title: title || '提示', content: text })
  if (confirmed !== true) throw false
  return true
}

/** Resolves with the index of the chosen row; rejects with false when none was chosen. */
export async function cyberActionSheet(title: string, actions: CyberAction[] = []): Promise<number> {
  const modal = getCyberModal()
  const index = modal
    ? await modal.ask({ type: 'action', title, actions })
    : await phone.showActionSheet(actions.map(action => typeof action === 'string' ? action : action.text))
  if (typeof index !== 'number') throw false
  return index
}
