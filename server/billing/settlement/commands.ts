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
    does: '您还要付给每家店多少，转到哪个账户：顾客用零钱付的、平台券抵掉的',
    run: backend => listed([...owedSums(backend.store)]
      .map(([shopId, sum]) => `${shopId} ${backend.store.find(shops, shopId)?.name} ¥${yuanWords(sum)}，${accountOf(backend, shopId)}`), '不欠哪家店的钱。', '先在银行转账，再记下来：npm run town -- pay-shop 店铺编号 金额'),
  },
  'pay-shop': {
    usage: '店铺 金额',
    does: '记下您已经转给一家店的钱；记错了，金额前面加减号再记一次',
    run(backend, shopName, sum) {
      const { id, name } = shopNamed(backend, shopName)
      return notePaid(backend.store, { ...settlement, name: `${id} ${name}`, wallet: walletOf('shop', id), due: owedTo(backend.store, id) }, sum)
    },
  },
} satisfies Commands
