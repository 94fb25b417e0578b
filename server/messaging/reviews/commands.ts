import { shops } from '../../catalog/shops/tables'
import type { Backend } from '../../core/call'
import { refuse } from '../../core/call'
import { type Commands, listed } from '../../core/commands'
import type { Store } from '../../core/store'
import { customerOf, publish, waiting } from './publishing'
import type { Review } from './tables'

/** Customers whom somebody made up have all been at the same shop. */
function whoWrote(store: Store, review: Review): string {
  const been = customerOf(store, review)
  if (!been.length) return 'somebody who never bought anything'
  return `a customer of ${been.length > 3 ? `${been.length} shops` : store.each(shops, been).map(({ name }) => name).join(', ')}`
}

const listWaiting = ({ store }: Backend) => listed(waiting(store).map(review => {
  const { id, shopId, score, content } = review
  return `${id} ${store.find(shops, shopId)?.name}, ${score} of 5 by ${whoWrote(store, review)}: ${content}`
}), 'No review waits.')

export default {
  'publish-reviews': {
    usage: '[NUMBER …]',
    does: 'lists the reviews that wait for approval; those that are named are shown, and count from now on',
    run(backend, ...numbers) {
      if (!numbers.length) return listWaiting(backend)
      const known = new Map(waiting(backend.store).map(({ id, content }) => [String(id), content]))
      for (const number of numbers) if (!known.has(number!)) refuse(`No review "${number}" waits, and nothing was published; \`publish-reviews\` lists them.`)
      publish(backend.store, ({ id }) => numbers.includes(String(id)))
      return listed(numbers.map(number => `review ${number} is published: ${known.get(number!)}`), '')
    },
  },
} satisfies Commands
