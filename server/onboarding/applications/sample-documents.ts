/** What stands on the sample documents, as `scripts/draw-sample-documents.ts` draws them. Their numbers are right, but nobody's: no place in China has the code 4299. */

import type { DocumentFields, DocumentKind } from '../../tools/photos/documents'

export const people: Record<string, Record<DocumentKind, DocumentFields>> = {
  lin: {
    'idcard-front': { name: '林小满', id_number: '429901198805200025' },
    'idcard-back': { valid_date: '2018.06.01-2038.06.01' },
    license: { company_name: '咸安区满记手工饺子馆', credit_code: '92429901MA4X7K2H16', legal_person: '林小满' },
    bankcard: { card_number: '6222021800000000010', bank_name: '中国工商银行' },
  },
  zhou: {
    'idcard-front': { name: '周远航', id_number: '429902197911030017' },
    'idcard-back': { valid_date: '2015.03.12-2035.03.12' },
    license: { company_name: '咸宁远航自行车有限公司', credit_code: '91429902MA49PQ3W5H', legal_person: '周远航' },
    bankcard: { card_number: '6217002800000000021', bank_name: '中国建设银行' },
  },
}
