import type { ShopId } from '../../../src/types/numbers'
import { subMerchantOf } from '../../billing/wechat-pay'
import { shopsCalled } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed, mustConfirm, shopNamed, shopNumberIn } from '../../core/commands'
import type { Store } from '../../core/store'
import { employees, members, merchants, partners } from '../../identity/accounts/tables'
import { pathOf } from '../../tools/geography/regions'
import { approve, decidedFor, lastFor, reject, waitingFor, WHERE_TO_APPLY } from './decide'
import { documentAddress } from './documents'
import { type EntryApplication, entryApplications, paymentApplications, signatures } from './tables'

const WECHAT_PAY_DIGITS = 10

export default {
  applications: {
    usage: '[SHOP]',
    does: 'what waits for the operator; for one shop also what was said and photographed, and later who is behind it',
    run(backend, name) {
      if (name) return whole(backend, shopIdOf(backend, name))
      const { store } = backend
      const waiting = [...store.all(entryApplications, { standing: 'pending' }), ...store.all(paymentApplications, { standing: 'pending' })]
      const lines = [...new Set(waiting.map(({ shopId }) => shopId))].map(shopId => {
        const { entry, payment } = waitingFor(backend, shopId)
        const name = entry?.name ?? payment?.storeName ?? ''
        const alike = shopsCalled(store, name).map(({ id }) => id).filter(id => id !== shopId)
        return `${shopId} ${name}: ${[entry && `a new shop, login ${entry.username}`, payment && 'payments'].filter(Boolean).join(' and ')}${alike.length ? `. Shop ${alike.join(', ')} is called like it: the same owner?` : ''}`
      })
      return listed(lines, 'Nothing waits.')
    },
  },
  approve: {
    usage: 'SHOP [NUMBER]',
    does: 'a new shop opens, and with its number at WeChat Pay a shop can be paid, whichever was applied for',
    run(backend, name, number) {
      const { store } = backend
      const shopId = shopIdOf(backend, name)
      const before = subMerchantOf(store, shopId)
      const { entry, payment } = waitingFor(backend, shopId)
      const account = approve(backend, shopId, number)
      const called = `shop ${shopId}, ${store.find(shops, shopId)?.name}`
      const others = number ? otherShopsUnder(store, number, shopId) : []
      const doubts = [
        number && number.length !== WECHAT_PAY_DIGITS && `${number} has ${number.length} digits, and numbers at WeChat Pay have ${WECHAT_PAY_DIGITS}.`,
        store.find(shops, shopId)?.closed && `${called} is closed.`,
        others.length && `${number} is the number of ${others.join(', ')}: what customers pay to ${called} would go there.`,
        before && number && number !== before && `What customers pay to ${called} goes to ${before}, and would go to ${number} from now on.`,
      ].filter(Boolean)
      if (doubts.length) mustConfirm(doubts.join('\n'))
      const told = [`Approved ${called}${account ? `; its merchant logs in as ${account.username}${account.password ? ` with ${account.password}, which is shown only now` : ''}` : ''}.`]
      const typist = entry && typistOf(store, entry)
      if (typist) told.push(`${typist} may know its password: call ${entry.contactPhone}, and make one for the merchant alone by \`new-password merchant ${shopId}\`.`)
      if (payment && ![payment.legalName, payment.companyName].includes(payment.accountHolder)) {
        told.push(`What you transfer to it goes to ${payment.accountHolder}, which is the name of neither its owner nor its company: ask ${payment.contactPhone} about it.`)
      }
      const paidUnder = subMerchantOf(store, shopId)
      if (paidUnder !== before) told.push(`Its customers' money goes to ${paidUnder}${before ? `, no longer to ${before}` : ''}.`)
      if (waitingFor(backend, shopId).payment) told.push(`Its payments wait for its number at WeChat Pay: \`approve ${shopId} NUMBER\`.`)
      else if (number && !paidUnder) told.push(`The number ${number} was dropped: the shop hasn't applied for payments yet; ${WHERE_TO_APPLY} Give the number again then.`)
      return told.join('\n')
    },
  },
  refuse: {
    usage: 'SHOP REASON',
    does: 'what was applied for is refused; the applicant is told why and can apply again',
    run(backend, name, ...words) {
      const shopId = shopIdOf(backend, name)
      const { entry, payment } = waitingFor(backend, shopId)
      reject(backend, shopId, words.join(' ') || refuse('Why? The applicant is told.'))
      const told = entry && !entry.memberId && !entry.passwordHash ? `Nobody can tell them in the app: call ${[entry.contactName, entry.contactPhone].filter(Boolean).join(', ')}.` : 'They read why.'
      return `Refused what shop ${shopId}, ${entry?.name ?? payment?.storeName}, had applied for. ${told} They can apply again.`
    },
  },
} satisfies Commands

/** Who may have typed the shop's password in its merchant's place; nobody where the merchant applied by their own number. */
function typistOf(store: Store, { passwordHash, employeeId, partnerId, memberId, contactPhone }: EntryApplication): string | undefined {
  const employee = store.find(employees, employeeId)
  const scout = employee ?? store.find(partners, partnerId)
  if (!passwordHash || store.find(members, memberId)?.phone === contactPhone && scout?.phone !== contactPhone) return undefined
  return scout ? `${employee ? 'The partner\'s employee' : 'The partner'} ${scout.name} (${scout.phone})` : 'Somebody who never proved the contact\'s number'
}

function otherShopsUnder(store: Store, number: string, shopId: ShopId): string[] {
  const ids = new Set(store.all(paymentApplications, { subMerchantId: number, standing: 'approved' }).map(paid => paid.shopId))
  return [...ids].filter(id => id !== shopId && subMerchantOf(store, id) === number).map(id => `shop ${id}, ${store.find(shops, id)?.name}`)
}

/** Everything that the operator has to look at, with addresses of the photos that last for a day. */
function whole(backend: Backend, shopId: ShopId): string {
  const waiting = waitingFor(backend, shopId)
  const { entry, payment } = waiting.entry || waiting.payment ? waiting : lastFor(backend, shopId)
  if (!entry && !payment) refuse(`Shop ${shopId} has applied for nothing.`)
  // As their licence has it, whom the contract is with.
  const party = backend.store.first(signatures, { shopId }, '-id')
  const merchant = backend.store.first(merchants, { shopId })
  const open = (locked = '') => backend.locker.open(locked)
  const facts = {
    shop: entry && [entry.name, entry.address, entry.contactName, entry.contactPhone],
    'to call now': merchant && merchant.phone !== entry?.contactPhone ? [merchant.name, merchant.phone] : undefined,
    answers: [entry?.legalName || payment?.legalName, open(entry?.legalId || payment?.legalId)],
    contact: payment && [payment.contactName, payment.contactPhone, payment.contactEmail],
    company: [payment?.companyName || entry?.companyName || party?.partyName, payment?.licenceNumber || entry?.licenceNumber || party?.partyCode],
    agent: payment?.agent && [payment.contactName, open(payment.agent.number), payment.agent.from, payment.agent.until],
    account: payment && [payment.accountHolder, open(payment.bankAccount), payment.bankName, payment.bankBranch, pathOf(payment.bankRegion).full_name],
    papers: waiting.payment?.legalId === '' ? [`deleted after 30 days. If you still need them, \`refuse ${shopId} 请重新提交证件\`: its merchant applies again`] : undefined,
    decided: entry === waiting.entry && payment === waiting.payment ? undefined : [decidedFor(backend, shopId)],
    ...Object.fromEntries(Object.entries({ ...entry?.documents, ...payment?.documents }).map(([type, document]) => [type, [documentAddress(backend, document)]])),
  }
  return listed(Object.entries(facts).flatMap(([fact, words]) => words?.some(Boolean) ? [`${fact}: ${words.filter(Boolean).join(', ')}`] : []), '')
}

/** By its number or by its merchant's login, also while that waits. */
function shopIdOf(backend: Backend, name = ''): ShopId {
  if (!name) refuse('Which shop? Give its number or its login; `applications` lists those that wait.')
  const waiting = backend.store.all(entryApplications, { standing: 'pending' })
  return shopNumberIn(name) ?? waiting.find(({ username }) => username === name)?.shopId ?? shopNamed(backend, name, waiting.map(entry => ({ ...entry, id: entry.shopId }))).id
}
