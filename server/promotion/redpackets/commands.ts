import { yuanWords } from '../../billing/money/amounts'
import { balanceOf } from '../../billing/money/ledger'
import { notePaid } from '../../billing/money/paid-by-hand'
import { accountOf } from '../../billing/settlement/account'
import { type Commands, shopNamed } from '../../core/commands'
import { campaignsOf } from './campaigns'
import { redpacketWallet } from './wallet'

export default {
  'pay-redpackets': {
    usage: '店铺 [金额]',
    does: '商户想拿回红包钱包里没用的钱：记下您已经转给他的；记错了，金额前面加减号。不写金额，就显示最多能退多少、转到哪里',
    run(backend, shopName, sum) {
      const { store } = backend
      const { id, name: called } = shopNamed(backend, shopName)
      const name = `${id} ${called}`
      const wallet = redpacketWallet(id)
      // What ended since somebody last looked is free as well.
      campaignsOf(store, id)
      const due = balanceOf(store, wallet)
      return sum ? notePaid(store, { name, wallet, due, reason: 'withdraw', note: '红包钱包提现' }, sum) : due ? `${name} 最多能退 ¥${yuanWords(due)}，${accountOf(backend, id)}\n先转账，再记下来：npm run town -- pay-redpackets ${id} 金额` : `${name} 的红包钱包里没有能退的钱。`
    },
  },
} satisfies Commands
