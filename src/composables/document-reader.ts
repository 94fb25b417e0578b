import { onScopeDispose, type Ref } from 'vue'
import type { IdentityKind } from '@/types/identity'
import { type DocumentKind, type DocumentReading, readDocument } from '@/utils/api/documents'
import { succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

/** Which fields of the form take what was read. */
export interface ReadingTargets<Form> {
  /** These take it whatever stood there … */
  replace?: { [Field in keyof Form]?: keyof DocumentReading }
  /** … and these only while they are empty. */
  fill?: { [Field in keyof Form]?: keyof DocumentReading }
}

const told: Record<DocumentKind, (reading: DocumentReading) => string> = {
  'idcard-front': ({ name }) => `已识别: ${name || '身份证'}`,
  'idcard-back': () => '已识别有效期',
  license: ({ company_name }) => `已识别: ${company_name || '营业执照'}`,
  bankcard: ({ bank_name }) => `已识别: ${bank_name || '银行卡'}`,
}

/**
 * Fills a form from photos of documents while it is being typed. Only the newest photo of a document writes,
 * and never over what the user has typed since they took it.
 *
 *     const read = useDocumentReader(form)
 *     await read('bankcard', photo, { replace: { bank_account: 'card_number' } })
 *
 * A photo that can't be read is told; it rejects only when the photo didn't get there.
 */
export function useDocumentReader<Form extends object>(form: Ref<Form>, as?: IdentityKind) {
  const newest = new Map<DocumentKind, symbol>()
  /** What photos have written: another photo may write over it. */
  const read: Partial<Form> = {}
  onScopeDispose(() => newest.clear())

  return async (kind: DocumentKind, photo: string, { replace = {}, fill = {} }: ReadingTargets<Form>, refusal?: string): Promise<void> => {
    const mine = Symbol(kind)
    newest.set(kind, mine)
    const before = { ...form.value }
    ui.showToast('AI识别中...')
    const isOld = () => newest.get(kind) !== mine
    const reply = await readDocument(kind, photo, as).catch(error => { if (!isOld()) throw error })
    if (!reply || isOld()) return
    if (!succeeded(reply) || !reply.data) return ui.showToast(refusal ?? (reply.msg || '识别失败，请手动填写'), { icon: 'error' })

    const { data } = reply
    for (const [field, source] of Object.entries({ ...fill, ...replace }) as [keyof Form, keyof DocumentReading][]) {
      const value = data[source] as Form[keyof Form] | undefined
      const now = form.value[field]
      const wasTyped = now !== before[field] && now !== read[field]
      if (value && !wasTyped && (field in replace || !now)) form.value[field] = read[field] = value
    }
    ui.showToast(told[kind](data), { icon: 'success' })
  }
}
