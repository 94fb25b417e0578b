/** Toasts, questions, choices and the loading sign, as every page uses them. */
import type { CyberAction, CyberModalInstance } from '@/components/CyberModal.vue'
import * as phone from '@/platform/dialogs'
import { cyberActionSheet, cyberConfirm, cyberToast, getCyberModal } from './cyber-ui'

interface ToastRecord { title?: string; content?: string; icon?: string; duration?: number }
interface ModalAnswer { confirm: boolean; cancel: boolean }
interface ModalRecord {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

const toastIconMap: Record<string, string> = { success: '✓', error: '✕', fail: '✕', loading: '…', warning: '!', none: '' }

function showToast(toast: string | ToastRecord, options: { icon?: string; duration?: number } = {}) {
  if (typeof toast === 'string') return cyberToast(toast, options.icon, options.duration)
  const icon = toast.icon ?? ''
  cyberToast(toast.title || toast.content, toastIconMap[icon] ?? icon, toast.duration || 2000)
}

async function showModal({ title = '提示', content = '', confirmText = '确定', cancelText = '取消', showCancel = true }: ModalRecord = {}): Promise<ModalAnswer> {
  const confirm = await cyberConfirm(content, title, { confirmText, cancelText: showCancel ? cancelText : '' }).catch(() => false)
  return { confirm, cancel: !confirm }
}

/** The dialog that shows the loading sign, so that it can be taken away after another page has opened. */
let loadingOn: CyberModalInstance | undefined

function showLoading(text: string | { title?: string } = {}) {
  const content = (typeof text === 'string' ? text : text.title) || '加载中...'
  hideLoading()
  loadingOn = getCyberModal()
  if (loadingOn) loadingOn.show({ type: 'loading', content, showClose: false, maskClosable: false })
  else phone.showLoading(content)
}

/** Closes whatever the page shows that was loading; if another page has opened since, only the loading sign. */
function hideLoading() {
  const top = getCyberModal()
  if (loadingOn && loadingOn !== top) loadingOn.closeLoading()
  else top?.close()
  loadingOn = undefined
  phone.hideLoading()
}

async function showActionSheet({ title = '请选择', items = [] as CyberAction[] } = {}): Promise<{ index: number }> {
  return { index: await cyberActionSheet(title, items).catch(() => -1) }
}

export const ui = { showToast, showModal, showLoading, hideLoading, showActionSheet }

const kindOfSymbol: Record<string, string> = { '✓': 'success', '✗': 'error', '⏳': 'loading' }

/** A toast that begins with a symbol, under the badge that goes with it. */
export function showStatusToast(message: string, symbol = '', kind = '') {
  const icon = !kind || kind === 'info' ? kindOfSymbol[symbol] : kind
  const known = icon === 'success' || icon === 'error' || icon === 'loading'
  showToast({ title: symbol ? `${symbol} ${message}` : message, icon: known ? icon : 'none' })
}

export async function askConfirm(title: string, content: string): Promise<boolean> {
  return (await showModal({ title, content, confirmText: '确认', cancelText: '取消' })).confirm
}

