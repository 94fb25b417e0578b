import { getCyberModal } from '@/utils/cyber-ui'

export interface Notice { title?: string; content: string; confirmText?: string; /** Without it there is only the one button. */ cancelText?: string }

/** A text to read, which a tap beside it closes as well. True when the user confirmed. */
export async function showNotice({ title, content, confirmText = '知道了', cancelText = '' }: Notice): Promise<boolean> {
  return await getCyberModal()?.ask({ title, content, confirmText, cancelText }) === true
}
