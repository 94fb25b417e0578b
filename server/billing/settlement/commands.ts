import { shops } from '../../catalog/shops/tables'
import { type Commands, listed, shopNamed } from '../../core/commands'
import { yuanWords } from '../money/amounts'
import { walletOf } from '../money/ledger'
import { notePaid } from '../money/paid-by-hand'
import { accountOf } from './account'
import { owedSums, owedTo, settlement } from './owed'

export default {
  owed: {
    usage: '',
    does: 'what each shop has to get from the operator, for pocket money and the operator’s coupons, and the account that it goes to',
    run: backend => listed([...owedSums(backend.store)]
      .map(([shopId, sum]) => `${shopId} ${backend.store.find(shops, shopId)?.name}: ¥${yuanWords(sum)} to ${accountOf(backend, shopId)}`), 'Nothing is owed.'),
  },
  'pay-shop': {
    usage: 'SHOP SUM',
    does: 'a shop was paid so much of what it had to get; it stands in the books, and no bank is called. A sum below zero takes back what was noted by mistake',
    run(backend, shopName, sum) {
      const { id, name } = shopNamed(backend, shopName)
      return notePaid(backend.store, { ...settlement, name: `${id} ${name}`, wallet: walletOf('shop', id), due: owedTo(backend.store, id) }, sum)
    },
  },
} satisfies Commands
