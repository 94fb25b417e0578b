import { yuanWords } from '../../billing/money/amounts'
import { balanceOf } from '../../billing/money/ledger'
import { notePaid } from '../../billing/money/paid-by-hand'
import { accountOf } from '../../billing/settlement/account'
import { type Commands, shopNamed } from '../../core/commands'
import { campaignsOf } from './campaigns'
import { redpacketWallet } from './wallet'

export default {
  'pay-redpackets': {
    usage: 'SHOP [SUM]',
    does: 'a shop got so much back of what it had paid in for red packets; it stands in its wallet, and no bank is called. A sum below zero takes back what was noted by mistake. Without a sum: what it may get, and the account that it goes to',
    run(backend, shopName, sum) {
      const { store } = backend
      const { id, name: called } = shopNamed(backend, shopName)
      const name = `${id} ${called}`
      const wallet = redpacketWallet(id)
      // What ended since somebody last looked is free as well.
      campaignsOf(store, id)
      const due = balanceOf(store, wallet)
      return sum ? notePaid(store, { name, wallet, due, reason: 'withdraw', note: '红包钱包提现' }, sum) : `${name}: ¥${yuanWords(due)} to ${accountOf(backend, id)}`
    },
  },
} satisfies Commands
