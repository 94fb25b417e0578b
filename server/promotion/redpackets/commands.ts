import { inYuan, sumNamed } from '../../billing/money/amounts'
import { balanceOf, moveMoney, outside } from '../../billing/money/ledger'
import { accountOf } from '../../billing/settlement/account'
import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { campaignsOf } from './campaigns'
import { redpacketWallet } from './wallet'

export default {
  'pay-redpackets': {
    usage: 'SHOP [SUM]',
    does: 'a shop got so much back of what it had paid in for red packets; it stands in its wallet, and no bank is called. Without a sum: what it may get, and the account that it goes to',
    run(backend, name, sum) {
      const { store } = backend
      const { id, name: shop } = shopNamed(backend, name)
      const wallet = redpacketWallet(id)
      // What ended since somebody last looked is free as well.
      campaignsOf(store, id)
      const free = balanceOf(store, wallet)
      if (!sum) return `${shop}: ¥${inYuan(free)} to ${accountOf(backend, id)}`
      const amount = sumNamed(sum)
      if (amount > free) refuse(`${shop} has ¥${inYuan(free)} free, not more.`)
      moveMoney(store, { from: wallet, to: outside, amount, reason: 'withdraw', note: '红包钱包提现' })
      return `${shop} got ¥${inYuan(amount)} back; ¥${inYuan(free - amount)} are left.`
    },
  },
} satisfies Commands
