import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { sendNotice } from '.'

export default {
  notice: {
    usage: 'SHOP TITLE TEXT',
    does: 'a shop writes to all its members',
    run(backend, shopName, title, ...words) {
      const shop = shopNamed(backend, shopName)
      if (!title || !words.length) refuse('A notice has a title and a text.')
      return `${shop.name} wrote to ${sendNotice(backend, shop, { title, text: words.join(' ') })} members.`
    },
  },
} satisfies Commands
