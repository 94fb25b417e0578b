import { refuse } from '../../core/call'
import { type Commands, heardBy, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { answerLast } from '.'

export default {
  answer: {
    usage: 'SHOP TEXT',
    does: 'in the sample’s town: a shop answers the resident who wrote to it last',
    run(backend, shopName, ...words) {
      if (!isSampleTown(backend.store)) refuse('In a real town nobody writes in a shop’s name: its merchant answers in the app.')
      const shop = shopNamed(backend, shopName)
      const text = words.join(' ') || refuse('What does the shop say?')
      const { member, phones } = answerLast(backend, shop.id, text) ?? refuse(`Nobody has written to ${shop.name} yet.`)
      return `${shop.name} answered ${member?.nickname}; ${heardBy(phones)}.`
    },
  },
} satisfies Commands
