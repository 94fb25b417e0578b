import { operator } from '../../../src/legal/operator'
import type { ShopId } from '../../../src/types/numbers'
import type { Backend } from '../../core/call'
import type { Store } from '../../core/store'
import { tellShop } from '../../messaging/operator-notices/changes'
import { paymentApplications } from '../../onboarding/applications/tables'
import { type SettlementAccount, settlementAccounts } from './tables'

/** The one that the shop has chosen, else its first. */
export const usualAccount = (store: Store, shopId: ShopId): SettlementAccount | undefined => store.first(settlementAccounts, { shopId }, ['-isDefault', 'id'])

const kinds = { wechat: '微信', alipay: '支付宝', bank: '银行卡' }

/** Where the operator transfers to, in words: the account that the shop has named for it, else that of its application for payments. */
export function accountOf({ store, locker }: Backend, shopId: ShopId): string {
  const named = usualAccount(store, shopId)
  if (named) return `转到 ${[kinds[named.kind], named.holder, locker.open(named.number), named.bank, named.branch].filter(Boolean).join('，')}`
  const { accountHolder, bankAccount, bankName, bankBranch } = store.first(paymentApplications, { shopId }, '-id') ?? {}
  return bankAccount ? `转到 ${[accountHolder, locker.open(bankAccount), bankName, bankBranch].filter(Boolean).join('，')}` : '还没有收款账户，请向商户要'
}

/** Whoever knows a shop's password could have its money sent to themselves: its merchant reads of it, in a notice that nobody can delete. */
export const tellAccount = (store: Store, shopId: ShopId, title: string, [bank, holder, number]: [bank: string, holder: string, number: string]) =>
  tellShop(store, shopId, title, `${bank} ${holder}，尾号${number.slice(-4)}。不是您的账户，请马上联系${operator.company}：${operator.email}`)
