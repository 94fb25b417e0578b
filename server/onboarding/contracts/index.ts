/** The legal texts: as HTML, and without markup for those who ask at the older addresses. */
import { type ContractType, findContract } from '../../../src/legal/contracts'
import { area, get } from '../../core/area'
import { refuse } from '../../core/call'

declare module '../../core/calls' { interface Areas { contracts: typeof contracts } }
export const contracts = area({
  authPrivacyPolicy: get(() => inPlainText('privacy_policy')),
  authUserAgreement: get(() => inPlainText('user_agreement')),
  contractContent: get('/:type', call => contractOf(call.context.req.param('type')!)),
})

const contractOf = (type: string) => findContract(type) ?? refuse('没有这份协议')

function inPlainText(type: ContractType) {
  const contract = contractOf(type)
  const content = contract.content.replaceAll(/<\/(?:p|h2|h3|blockquote)>/g, '\n').replaceAll(/<[^>]+>/g, '').replaceAll(/\n\n+/g, '\n\n').trim()
  return { ...contract, content }
}
