import { refuse } from '../../core/call'
import { type Commands, heardBy, shopNamed } from '../../core/commands'
import { answerLast } from '.'

export default {
  answer: {
    usage: 'SHOP TEXT',
    does: 'a shop answers the resident who wrote to it last',
    run(backend, shopName, ...words) {
      const shop = shopNamed(backend, shopName)
      const text = words.join(' ') || refuse('What does the shop say?')
      const { member, phones } = answerLast(backend, shop.id, text) ?? refuse(`Nobody has written to ${shop.name} yet.`)
      return `${shop.name} answered ${member?.nickname}; ${heardBy(phones)}.`
    },
  },
} satisfies Commands
