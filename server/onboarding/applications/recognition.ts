/** Reads documents from their photos. No text of them is kept. */
import { secret, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { readDocument } from '../../tools/photos'
import type { DocumentKind } from '../../tools/photos/documents'
import { documentAt } from './documents'

const PER_HOUR = 40
const documentNames: Record<DocumentKind, string> = { 'idcard-front': '身份证正面', 'idcard-back': '身份证背面', license: '营业执照', bankcard: '银行卡' }

const read = (wantedBy: (call: Call) => DocumentKind) => secret(waitFor(async (call: Call<{ image_url?: string; image?: File }>) => {
  call.limitStrangers('recognition', PER_HOUR)
  const wanted = wantedBy(call)
  const { seen, fields = {} } = await readDocument(call, await photoOf(call), wanted)
  if (seen && seen !== wanted) refuse(`这是${documentNames[seen]}，请选择${documentNames[wanted]}`)
  return Object.values(fields).some(Boolean) ? fields : refuse('没有认出这张照片，请换一张清晰的，或手动填写')
  // Callers who send an address know some fields under other names.
}, (_, fields) => ({ ...fields, id_no: fields.id_number, name: fields.company_name ?? fields.name, code: fields.credit_code })))

/** The photo itself, or one that was uploaded here before. Other addresses are never asked. */
async function photoOf(call: Call<{ image_url?: string; image?: File }>): Promise<Uint8Array> {
  if (!call.text('image_url')) return new Uint8Array(await call.file('image').arrayBuffer())
  const file = await call.backend.documents.read(documentAt(call, call.text('image_url')).name)
  return file?.body ?? refuse('照片已失效，请重新上传')
}

export const readIdCard = read((call: Call<{ side?: string }>) => call.text('side') === 'back' ? 'idcard-back' : 'idcard-front')
export const readLicense = read(() => 'license')
export const readBankCard = read(() => 'bankcard')
