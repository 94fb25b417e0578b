/** Reads documents from their photos. It knows the sample documents by sight; of any other it says that it can't. */
import { secret, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { photoName } from '../../tools/photos'
import { documentOf } from './documents'
import { type DocumentKind, documentNames, people } from './sample-documents'

const PER_HOUR = 40

const read = (wantedBy: (call: Call) => DocumentKind) => secret(waitFor(async (call: Call<{ image_url?: string; image?: File }>) => {
  call.limitStrangers('recognition', PER_HOUR)
  const wanted = wantedBy(call)
  const [, seen, person] = /^document-(.+)-(\w+)$/.exec(photoName(await photoOf(call)) ?? '') ?? []
  if (!seen) refuse('没有认出这张照片，请换一张清晰的，或手动填写')
  return seen === wanted ? people[person][wanted] : refuse(`这是${documentNames[seen as DocumentKind]}，请选择${documentNames[wanted]}`)
  // Callers who send an address know some fields under other names.
}, (_, reading) => ({ ...reading, id_no: reading.id_number, name: reading.company_name ?? reading.name, code: reading.credit_code })))

/** The photo itself, or one that was uploaded here before. Other addresses are never asked. */
async function photoOf(call: Call<{ image_url?: string; image?: File }>): Promise<Uint8Array> {
  if (!call.text('image_url')) return new Uint8Array(await call.file('image').arrayBuffer())
  const file = await call.backend.documents.read(documentOf(call, call.text('image_url')).name)
  return file?.body ?? refuse('照片已失效，请重新上传')
}

export const readIdCard = read((call: Call<{ side?: string }>) => call.text('side') === 'back' ? 'idcard-back' : 'idcard-front')
export const readLicense = read(() => 'license')
export const readBankCard = read(() => 'bankcard')
