import type { ShopId } from '../../../src/types/numbers'
import type { Backend } from '../../core/call'
import { paymentApplications } from '../../onboarding/applications/tables'
import { settlementAccounts } from './tables'

/** Where the operator transfers to: the account that the shop has named for it, else that of its application for payments. */
export function accountOf({ store, locker }: Backend, shopId: ShopId): string {
  const named = store.first(settlementAccounts, { shopId }, ['-isDefault', 'id'])
  if (named) return [named.kind, named.holder, locker.open(named.number), named.bank, named.branch].filter(Boolean).join(', ')
  const { accountHolder, bankAccount, bankName, bankBranch } = store.first(paymentApplications, { shopId }, '-id') ?? {}
  return bankAccount ? [accountHolder, locker.open(bankAccount), bankName, bankBranch].filter(Boolean).join(', ') : 'no account yet, ask its merchant'
}
