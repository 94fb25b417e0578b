/** What stands on the sample documents, as `scripts/draw-sample-documents.ts` draws them. They are nobody's: their check digits are wrong. */

export type DocumentKind = 'idcard-front' | 'idcard-back' | 'license' | 'bankcard'

export const documentNames: Record<DocumentKind, string> = { 'idcard-front': '身份证正面', 'idcard-back': '身份证背面', license: '营业执照', bankcard: '银行卡' }

/** What can stand on one. */
type Reading = Partial<Record<'name' | 'id_number' | 'valid_date' | 'company_name' | 'credit_code' | 'legal_person' | 'card_number' | 'bank_name', string>>

export const people: Record<string, Record<DocumentKind, Reading>> = {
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
