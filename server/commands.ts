/**
 * What one can make happen in the running town from a terminal: `npm run town` lists it, `npm run town -- pay anjiacha 20` does it.
 *
 * A new command is a line in the table: what stands behind its name, what it does, and a function that gets the
 * backend and the words that follow the name. It gives a sentence about what has happened; `refuse` says why nothing has.
 */
import type { Backend } from './call'
import { refuse } from './call'
import { answerLast } from './messages'
import { sendNotice } from './notices'
import { announcePayment } from './payments'
import { fen } from './records'
import { offerRelease } from './releases'
import { publishReviews } from './reviews'
import type { Shop } from './town'

interface Command {
  usage: string
  does: string
  run: (backend: Backend, ...words: (string | undefined)[]) => string
}

const commands: Record<string, Command> = {
  pay: {
    usage: 'SHOP YUAN [alipay]',
    does: 'a payment reaches a shop, by WeChat unless said otherwise',
    run(backend, shopName, yuan, channel = 'wechat') {
      const shop = shopOf(backend, shopName)
      const amount = fen(Number(yuan))
      if (!(amount > 0)) refuse('How much? Give an amount in yuan.')
      if (channel !== 'wechat' && channel !== 'alipay') refuse('A payment comes by wechat or alipay.')
      const phones = announcePayment(backend, shop.id, { amount, channel })
      return `${shop.name} was paid ¥${amount / 100}; ${heardBy(phones)}.`
    },
  },
  answer: {
    usage: 'SHOP TEXT',
    does: 'a shop answers the resident who wrote to it last',
    run(backend, shopName, ...words) {
      const shop = shopOf(backend, shopName)
      const text = words.join(' ') || refuse('What does the shop say?')
      const { member, phones } = answerLast(backend, shop.id, text) ?? refuse(`Nobody has written to ${shop.name} yet.`)
      return `${shop.name} answered ${member?.nickname}; ${heardBy(phones)}.`
    },
  },
  notice: {
    usage: 'SHOP TITLE TEXT',
    does: 'a shop writes to all its members',
    run(backend, shopName, title, ...words) {
      const shop = shopOf(backend, shopName)
      if (!title || !words.length) refuse('A notice has a title and a text.')
      return `${shop.name} wrote to ${sendNotice(backend, shop, title, words.join(' '))} members.`
    },
  },
  'publish-reviews': {
    usage: '',
    does: 'the reviews that wait for approval are shown, and count from now on',
    run: backend => `Published reviews: ${publishReviews(backend)}.`,
  },
  release: {
    usage: 'VERSION [forced]',
    does: 'apps that start from now on are offered a newer version',
    run(backend, version, forced) {
      if (!version || !/^\d+(\.\d+)*$/.test(version)) refuse('Which version? Give a number such as 1.1.0.')
      offerRelease(backend, version, { forced: forced === 'forced' })
      return `Version ${version} is on offer until the backend stops.`
    },
  },
}

export function runCommand(backend: Backend, [name = '', ...words]: string[]): string {
  if (!name) return Object.entries(commands).map(([name, { usage, does }]) => `${name} ${usage}\n    ${does}`).join('\n')
  const command = Object.hasOwn(commands, name) ? commands[name] : refuse(`There is no command "${name}".`)
  const told = command.run(backend, ...words)
  backend.store.save()
  return told
}

const heardBy = (phones: number) => `${phones || 'no'} phone${phones === 1 ? '' : 's'} heard it`

/** A shop by its merchant's login or by its number. */
function shopOf({ store }: Backend, name = ''): Shop {
  const merchant = store.town.merchants.find(({ username }) => username === name)
  return store.find('shops', merchant?.shopId ?? Number(name)) ?? refuse(`There is no shop "${name}". Give a merchant's login or a shop's number.`)
}
