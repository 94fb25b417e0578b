import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, listed, shopNamed } from '../../core/commands'
import { inYuan, sumNamed } from '../money/amounts'
import { accountOf } from './account'
import { noteSettled, owedSums, owedTo } from './owed'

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
    run(backend, name, sum) {
      const { id, name: shop } = shopNamed(backend, name)
      const amount = sumNamed(sum)
      const owed = owedTo(backend.store, id)
      if (amount > owed) refuse(`${shop} has to get ¥${inYuan(owed)}, not more.`)
      noteSettled(backend.store, id, amount)
      return `${shop} was paid ¥${inYuan(amount)}; ¥${inYuan(owed - amount)} are left.`
    },
  },
} satisfies Commands
