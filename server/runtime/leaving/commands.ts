/** People and shops that leave the town. */
import { closeShop } from '../../catalog/shops/changes'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm, shopNamed } from '../../core/commands'
import { endCampaigns } from '../../promotion/redpackets/campaigns'
import { heldOf } from './held'

export default {
  close: {
    usage: 'SHOP',
    does: 'a shop closes for good: nobody finds it any more, and it takes no order, payment or recharge; what people hold of it is used up, and what it is owed is paid out',
    run(backend, shopName, sure) {
      const { store } = backend
      const { id, name, closed } = shopNamed(backend, shopName)
      if (closed) refuse(`${name} is closed already; \`reopen ${id}\` opens it again.`)
      const held = heldOf(store, { shopId: id })
      mustConfirm(sure, `${id} ${name} closes for good. ${held.length ? `People still have ${held.join('; ')}.` : 'Nobody has anything open there.'}`)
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
} satisfies Commands
