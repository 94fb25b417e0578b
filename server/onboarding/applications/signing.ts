/** Contracts that people sign in the app: what they sign, with whom, and what is kept of it. */
import { randomUUID } from 'node:crypto'
import { findContract } from '../../../src/legal/contracts'
import { operator } from '../../../src/legal/operator'
import type { ShopId } from '../../../src/types/numbers'
import { type Call, refuse } from '../../core/call'
import { applicantOf } from './applicant'
import { signatures } from './tables'

const merchantContracts = ['merchant_agreement', 'dpa', 'privacy_policy']

export const platformInfo = () => ({ name: operator.company, credit_code: operator.creditCode, legal_person: operator.legalPerson })

export const contractVersions = (call: Call<{ contract_type?: string | string[] }>) => ({
  versions: call.texts('contract_type').map(type => {
    const { version, title } = findContract(type) ?? refuse('没有这份协议')
    return { contract_type: type, version, title, content_url: `/api/contract/content/${type}` }
  }),
})

interface Party { name: string; credit_code: string; legal_person: string; contact_phone?: string }
interface Contract { contract_type: string; version?: string }

/** Kept with the version whose text the town shows, whatever the phone calls it. */
export function signContracts(call: Call<{ party_b: Party; contracts: Contract[]; user_type?: string }>) {
  const party = call.with<Party>(call.field('party_b'))
  const contracts = [call.field('contracts') ?? []].flat()
  if (!contracts.length || contracts.length > merchantContracts.length) refuse('请勾选所有协议')
  const records = contracts.map(contract => {
    const contractType = call.with<Contract>(contract).text('contract_type')
    const { version } = findContract(contractType) ?? refuse('没有这份协议')
    const { recordId } = call.store.add(signatures, {
      recordId: randomUUID(), contractType, version, memberId: applicantOf(call),
      partyName: party.text('name'), partyCode: party.text('credit_code'), partyRepresentative: party.text('legal_person'), partyPhone: party.text('contact_phone'),
    })
    return { record_id: recordId, contract_type: contractType, version }
  })
  return { records, signed_count: records.length }
}

/** Files the signatures with a shop's application, each only once. Gives the resident who signed, when they were logged in. */
export function takeSignatures(call: Call<{ contract_record_ids?: string[] }>, shopId: ShopId): number | undefined {
  const signed = call.store.all(signatures, { recordId: call.texts('contract_record_ids'), shopId: null })
  if (!merchantContracts.every(type => signed.some(({ contractType }) => contractType === type))) refuse('请先完成电子签约')
  call.store.change(signatures, { id: signed.map(({ id }) => id) }, { shopId })
  return signed[0].memberId
}
