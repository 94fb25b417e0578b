import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { sendNotice } from '.'

export default {
  notice: {
    usage: 'SHOP TITLE TEXT',
    does: 'in the sample’s town: a shop writes to all its members',
    run(backend, shopName, title, ...words) {
      if (!isSampleTown(backend.store)) refuse('In a real town nobody writes in a shop’s name: its merchant sends notices in the app, and `tell` writes to the merchant.')
      const shop = shopNamed(backend, shopName)
      if (!title || !words.length) refuse('A notice has a title and a text.')
      return `${shop.name} wrote to ${sendNotice(backend, shop, { title, text: words.join(' ') })} members.`
    },
  },
} satisfies Commands
