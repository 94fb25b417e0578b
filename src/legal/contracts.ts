/** The contracts and policies, by type: the local backend serves them, the app shows them when no backend answers. */
import { dpa } from './dpa'
import { type Edition, forBusiness, forResidents, privacy } from './editions'
import { merchantAgreement } from './merchant-agreement'
import { merchantAuth } from './merchant-auth'
import { operator } from './operator'
import { partnerAgreement } from './partner-agreement'
import { privacyPolicy } from './privacy-policy'
import { userAgreement } from './user-agreement'

/**
 * These names are also the keys of the record below, so a type added here doesn't compile until it
 * has a text there.
 */
export type ContractType = 'merchant_agreement' | 'partner_agreement' | 'dpa' | 'privacy_policy' | 'user_agreement' | 'merchant_auth'

export interface Contract { title: string; version: string; content: string }

/**
 * Put together once, when the module loads. The merchant agreement is the one text that goes
 * without it.
 */
const contactLine = `<p><small>联系邮箱：${operator.email}</small></p>`

/**
 * Sets the heading and the edition line before the body. The pieces are joined as they are, so
 * each must be HTML already. The heading follows the title unless one is given: the merchant
 * agreement's starts with the product's name, while its title stays short.
 */
function contract(title: string, { version, since }: Edition, body: string, heading = title): Contract {
  const edition = `<p align="center"><small>版本号：${version} | 生效日期：${since}</small></p>`
  return { title, version, content: `<h2>${heading}</h2>${edition}${body}` }
}

/**
 * Built in full at load, so an edition changed in its module shows in each text that names it.
 */
const contracts: Record<ContractType, Contract> = {
  merchant_agreement: contract('商户入驻服务协议', forBusiness, merchantAgreement, `${operator.product}商户入驻服务协议`),
  partner_agreement: contract('合伙人入驻服务协议', forBusiness, partnerAgreement + contactLine),
  dpa: contract('数据保密协议', forBusiness, dpa + contactLine),
  privacy_policy: contract('隐私政策', privacy, privacyPolicy + contactLine),
  user_agreement: contract('用户协议', forResidents, userAgreement + contactLine),
  merchant_auth: contract('会员信息授权书', privacy, merchantAuth + contactLine),
}

/** Undefined for a type that has no text; types come from links. */
export const findContract = (type: string): Contract | undefined =>
  Object.hasOwn(contracts, type) ? contracts[type as ContractType] : undefined
