/** People and shops that leave the town. */
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { closeShop } from '../../catalog/shops/changes'
import { refuse } from '../../core/call'
import { type Commands, memberNamed, mustConfirm, shopNamed } from '../../core/commands'
import { isDeleted } from '../../identity/accounts/deleted'
import { employees, merchants, partners, staff } from '../../identity/accounts/tables'
import { endCampaigns } from '../../promotion/redpackets/campaigns'
import { copyOfAccount } from './copy-account'
import { deleteAccount } from './delete-account'
import { heldOf } from './held'

export default {
  close: {
    usage: 'SHOP',
    does: 'a shop closes for good: nobody finds it any more, and it takes no order, payment or recharge; what people hold of it is used up, and what it is owed is paid out',
    run(backend, shopName) {
      const { store } = backend
      const { id, name, closed } = shopNamed(backend, shopName)
      if (closed) refuse(`${name} is closed already; \`reopen ${id}\` opens it again.`)
      const held = heldOf(store, { shopId: id })
      mustConfirm(`${id} ${name} closes for good. ${held.length ? `People still have ${held.join('; ')}.` : 'Nobody has anything open there.'}`)
      closeShop(store, id, true)
      const ended = endCampaigns(store, id)
      return `${name} is closed.${ended ? ' Its red packets have ended, and what was put aside for them is free.' : ''} \`owed\` and \`pay-redpackets ${id}\` tell what it still has to get; \`reopen ${id}\` opens it again.`
    },
  },
  reopen: {
    usage: 'SHOP',
    does: 'a shop that was closed is back in all lists, with all that it had',
    run(backend, shopName) {
      const { id, name, closed } = shopNamed(backend, shopName)
      if (!closed) refuse(`${name} isn't closed.`)
      closeShop(backend.store, id, false)
      return `${name} is open again.`
    },
  },
  'copy-account': {
    usage: 'MEMBER > FILE.html',
    does: 'all that the town knows of a resident, with their pictures, as a page for them',
    wait: (backend, whose) => copyOfAccount(backend, memberNamed(backend, whose)),
  },
  'delete-account': {
    usage: 'MEMBER',
    does: 'a resident’s account is deleted, with their name, phone, places, chats, posts and photos; what shops need for their books stays without them',
    run(backend, whose) {
      const { store } = backend
      const member = memberNamed(backend, whose)
      const { id, nickname, phone } = member
      if (isDeleted(member)) refuse(`The account ${id} is deleted already.`)
      const money = balanceOf(store, walletOf('member', id))
      const held = [money && `¥${yuanWords(money)} of pocket money`, ...heldOf(store, { memberId: id })].filter(Boolean)
      const works = Object.entries({ merchant: merchants, 'shop’s staff': staff, partner: partners, 'partner’s employee': employees })
        .filter(([, table]) => store.has(table as typeof merchants, { memberId: id })).map(([kind]) => kind)
      mustConfirm([
        `The account of ${nickname} (${id}${phone ? `, ${phone}` : ''}) is deleted for good; nobody can bring it back.`,
        held.length ? `They would lose ${held.join('; ')}.` : 'Nothing is left in it.',
        works.length ? `Their login as ${works.join(', ')} stays, with its contract.` : '',
      ].filter(Boolean).join(' '))
      deleteAccount(backend, member)
      return `The account ${id} is deleted. Backups that were made before still hold it: delete them when you have newer ones, and after a restore give \`delete-account ${id}\` again.`
    },
  },
} satisfies Commands
