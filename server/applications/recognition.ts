/** Reads documents from their photos. It knows the sample documents by sight; of any other it says that it can't. */
import { secret, waitFor } from '../area'
import { refuse, type Call } from '../call'
import { photoName } from '../photos'
import { documentOf } from './documents'

const PER_HOUR = 40

type Kind = 'idcard-front' | 'idcard-back' | 'license' | 'bankcard'
type Reading = Record<string, string>

const names: Record<Kind, string> = { 'idcard-front': '身份证正面', 'idcard-back': '身份证背面', license: '营业执照', bankcard: '银行卡' }

/** What stands on the sample documents. They are nobody's: their check digits are wrong. */
const people: Record<string, Record<Kind, Reading>> = {
  lin: {
    'idcard-front': { name: '林小满', id_number: '422301198805200010' },
    'idcard-back': { valid_date: '2018.06.01-2038.06.01' },
    license: { company_name: '咸安区满记手工饺子馆', credit_code: '92421202SAMPLE001X', legal_person: '林小满' },
    bankcard: { card_number: '6222021800000000018', bank_name: '中国工商银行' },
  },
  zhou: {
    'idcard-front': { name: '周远航', id_number: '422302197911030011' },
    'idcard-back': { valid_date: '2015.03.12-2035.03.12' },
    license: { company_name: '咸宁远航自行车有限公司', credit_code: '91421200SAMPLE002X', legal_person: '周远航' },
    bankcard: { card_number: '6217002800000000025', bank_name: '中国建设银行' },
  },
}

/** Callers who send an address know some fields under other names. */
const otherNames: Record<string, string> = { id_number: 'id_no', company_name: 'name', credit_code: 'code' }

const read = (wantedBy: (call: Call) => Kind) => secret(waitFor(async call => {
  call.limitStrangers('recognition', PER_HOUR)
  const wanted = wantedBy(call)
  const [, seen, person] = /^document-(.+)-(\w+)$/.exec(photoName(await photoOf(call)) ?? '') ?? []
  if (!seen) refuse('没有认出这张照片，请换一张清晰的，或手动填写')
  return seen === wanted ? people[person][wanted] : refuse(`这是${names[seen as Kind]}，请选择${names[wanted]}`)
}, (_, reading) => ({ ...reading, ...Object.fromEntries(Object.entries(reading).map(([name, text]) => [otherNames[name] ?? name, text])) })))

/** The photo itself, or one that was uploaded here before. Other addresses are never asked. */
async function photoOf(call: Call): Promise<Uint8Array> {
  if (!call.text('image_url')) return new Uint8Array(await call.file('image').arrayBuffer())
  const file = await call.backend.documents.read(documentOf(call, call.text('image_url')).name)
  return file?.body ?? refuse('照片已失效，请重新上传')
}

export const readIdCard = read(call => call.text('side') === 'back' ? 'idcard-back' : 'idcard-front')
export const readLicense = read(() => 'license')
export const readBankCard = read(() => 'bankcard')
