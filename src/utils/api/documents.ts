/** Photos of documents that the backend reads. */
import { type Fields, uploadFile } from '@/platform/request'
import { apiEndpoints as at } from '@/shared/endpoints'
import type { DataOf } from '@/types/call'
import type { IdentityKind } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { appConfig } from '@/utils/config'
import { chooseToken } from './tokens'

export type DocumentKind = 'idcard-front' | 'idcard-back' | 'license' | 'bankcard'

/**
 * The reply for an ID card stands for all kinds, so the compiler doesn't tell a licence's fields
 * from a card's.
 */
export type DocumentReading = DataOf<'POST /api/ocr/idcard'>

/**
 * Both sides of an ID card go to one path; only `side` tells them apart.
 */
const readers: Record<DocumentKind, { path: string; formData?: Fields }> = {
  'idcard-front': { path: at.ocrIdcard, formData: { side: 'front' } },
  'idcard-back': { path: at.ocrIdcard, formData: { side: 'back' } },
  license: { path: at.ocrBusinessLicense },
  bankcard: { path: at.ocrBankCard },
}

/** `as` names the one who acts; otherwise any login at hand will do, or none. */
export async function readDocument(kind: DocumentKind, photo: string, as?: IdentityKind): Promise<Reply<DocumentReading>> {
  const { path, formData } = readers[kind]
  // The upload doesn't pass through the client's `request`, so an expired token isn't sorted out
  // beforehand.
  const { data } = await uploadFile({
    url: appConfig.apiBaseUrl + path, filePath: photo, name: 'image', formData, headers: { token: chooseToken(path, as)?.token ?? '' },
  })
  // The upload gives its reply as text; one that isn't JSON makes the promise reject.
  return JSON.parse(data) as Reply<DocumentReading>
}
