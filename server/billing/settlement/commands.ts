import type { ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed, shopNamed } from '../../core/commands'
import { paymentApplications } from '../../onboarding/applications/tables'
import { inFen, inYuan } from '../money/amounts'
import { noteSettled, owedSums, owedTo } from './owed'
import { settlementAccounts } from './tables'

/** The one that the shop has named for it, else that of its application for payments. */
function accountOf({ store, locker }: Backend, shopId: ShopId): string {
  const named = store.first(settlementAccounts, { shopId }, ['-isDefault', 'id'])
  if (named) return [named.kind, named.holder, locker.open(named.number), named.bank, named.branch].filter(Boolean).join(', ')
  const { accountHolder, bankAccount, bankName, bankBranch } = store.first(paymentApplications, { shopId }, '-id') ?? {}
  return bankAccount ? [accountHolder, locker.open(bankAccount), bankName, bankBranch].filter(Boolean).join(', ') : 'no account yet, ask its merchant'
}

export default {
  owed: {
    usage: '',
    does: 'what each shop has to get from the operator, for pocket money and the operator’s coupons, and the account that it goes to',
    run: backend => listed([...owedSums(backend.store)]
      .map(([shopId, sum]) => `${shopId} ${backend.store.find(shops, shopId)?.name}: ¥${inYuan(sum)} to ${accountOf(backend, shopId)}`), 'Nothing is owed.'),
  },
  'pay-shop': {
    usage: 'SHOP SUM',
    does: 'a shop was paid so much of what it had to get; it stands in the books, and no bank is called',
    run(backend, name, sum = '') {
      const { id, name: shop } = shopNamed(backend, name)
      const amount = /^\d+(\.\d{1,2})?$/.test(sum) && inFen(Number(sum)) || refuse('How much? Give the sum in yuan.')
      const owed = owedTo(backend.store, id)
      if (amount > owed) refuse(`${shop} has to get ¥${inYuan(owed)}, not more.`)
      noteSettled(backend.store, id, amount)
      return `${shop} was paid ¥${inYuan(amount)}; ¥${inYuan(owed - amount)} are left.`
    },
  },
} satisfies Commands
