/*
 * Lets the operator list, approve and refuse applications for a new shop or for payments. Both
 * kinds are tied to a shop's number, so one command decides on whatever waits for that shop.
 * Approving and refusing first turn the operator's word into that number through shopIdOf, then
 * leave the change to `decide` and return a line of text to show.
 */
import { merchants } from '../accounts/tables'
import { refuse, type Backend } from '../call'
import type { Commands } from '../commands'
import { approve, reject, waitingFor } from './decide'
import { entryApplications, paymentApplications } from './tables'

export default {
  applications: {
    usage: '',
    does: 'what waits for the operator, by the shop that it is for',
    run(backend) {
      const { store } = backend
      const waiting = [...store.all(entryApplications, { standing: 'pending' }), ...store.all(paymentApplications, { standing: 'pending' })]
      // The Set gives a shop that applied for both just one line; waitingFor then fetches both
      // applications.
      const lines = [...new Set(waiting.map(({ shopId }) => shopId))].map(shopId => {
        const { entry, payment } = waitingFor(backend, shopId)
        return `${shopId} ${entry?.name ?? payment?.storeName}: ${[entry && `a new shop, login ${entry.username}`, payment && 'payments'].filter(Boolean).join(' and ')}`
      })
      return lines.join('\n') || 'Nothing waits.'
    },
  },
  approve: {
    usage: 'SHOP',
    does: 'a new shop opens, and a shop can be paid, whichever was applied for',
    run(backend, name) {
      const shopId = shopIdOf(backend, name)
      const account = approve(backend, shopId)
      // The login is mentioned only if approving returned an account, and the password only if
      // that account carries one.
      return `Approved shop ${shopId}${account ? `; its merchant logs in as ${account.username}${account.password ? ` with ${account.password}, which is told only now` : ''}` : ''}.`
    },
  },
  refuse: {
    usage: 'SHOP REASON',
    does: 'what was applied for is refused; the applicant is told why and can apply again',
    run(backend, name, ...words) {
      const shopId = shopIdOf(backend, name)
      // The arguments are worked out before reject runs, so without a reason the command stops and
      // nothing has been refused yet.
      reject(backend, shopId, words.join(' ') || refuse('Why? The applicant is told.'))
      return `Refused what shop ${shopId} had applied for.`
    },
  },
} satisfies Commands

/** By its number or by its merchant's login, also while that waits. */
function shopIdOf({ store }: Backend, username = ''): number {
  // A login is looked up before the word is read as a number, so a login made of digits wins over
  // the shop with that number.
  const known = store.first(entryApplications, { username, standing: 'pending' }) ?? store.first(merchants, { username })
  // Words that aren't numbers become NaN, which like 0 and an empty word ends in the question.
  return known?.shopId ?? (Number(username) || refuse('Which shop? Give its number or its login; `applications` lists them.'))
}
