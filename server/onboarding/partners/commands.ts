/** The operator decides who becomes a partner, and helps whoever has lost a password. */
import { firstPassword } from '../../../src/shared/first-password'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, listed, mustConfirm, numbersOf, shopNumberIn } from '../../core/commands'
import { settings } from '../../core/settings'
import type { Store } from '../../core/store'
import { changedPassword, hashPassword } from '../../identity/accounts/passwords'
import { employees, members, type Merchant, merchants, partners } from '../../identity/accounts/tables'
import { cityNamed, districtNamed } from '../../tools/geography/address'
import { pathOf } from '../../tools/geography/regions'
import { tellRefusal } from '../applications/decide'
import { entryApplications } from '../applications/tables'
import { dueTo, earner } from '../withdrawals/due'
import { type PartnerApplication, partnerApplications } from './tables'

const now = () => new Date().toISOString()

function refusePartner(store: Store, phone: string) {
  const partner = store.first(partners, { phone, active: true })
  if (partner) refuse(`${partner.name} (${phone}) is a partner in ${partner.city} already. \`new-password partner ${phone}\` gives them a new password.`)
}

/** By the phone, or by the application's number: anybody can write down a neighbour's phone. */
function waiting(store: Store, which = '', isMeant = (_: PartnerApplication) => false): PartnerApplication {
  const several = store.all(partnerApplications, { phone: which, standing: 'pending' })
  if (several.length > 1) {
    return several.find(isMeant) ?? refuse(`Several people apply with ${which}. Call it, and say the application's number in place of the phone: ${several.map(({ id, name, companyName }) => `${id} ${name}, ${companyName}`).join('; ')}.`)
  }
  const [application = store.first(partnerApplications, { id: Number(which), standing: 'pending' })] = several
  if (application) return application
  refusePartner(store, which)
  return refuse(`Nobody with the phone "${which}" waits to become a partner; \`partners\` lists them.`)
}

export default {
  partners: {
    usage: '',
    does: 'who wants to become a partner',
    run: ({ store }) => listed(store.all(partnerApplications, { standing: 'pending' })
      .map(({ phone, name, companyName, companyAddress, capital }) => `${phone} ${name}: ${companyName}, ${companyAddress}, capital ${capital} yuan`), 'Nobody waits.'),
  },
  'approve-partner': {
    usage: 'PHONE [CITY]',
    does: 'somebody becomes a partner; the password is shown only now',
    run({ store }, which, city) {
      // Who logs in by a number has proven it.
      const { id, name, phone, memberId, companyName } = waiting(store, which, application => store.has(members, { id: application.memberId, phone: application.phone }))
      refusePartner(store, phone)
      const password = firstPassword()
      const partner = store.add(partners, { name, phone, memberId, companyName, city: cityCalled(city), passwordHash: hashPassword(password) })
      store.change(partnerApplications, id, { standing: 'approved', reason: '', decidedAt: now(), partnerId: partner.id })
      const isProven = store.has(members, { id: memberId, phone })
      return `${name}, partner in ${partner.city}, logs in as ${phone} with ${password}.${isProven ? '' : ` Nobody has proven that number: call it, and tell the password only there.`}`
    },
  },
  'refuse-partner': {
    usage: 'PHONE REASON',
    does: 'the application is refused; the applicant is told why and can apply again',
    run(backend, which, ...words) {
      const { id, name, memberId } = waiting(backend.store, which)
      const reason = words.join(' ') || refuse('Why? The applicant is told.')
      backend.store.change(partnerApplications, id, { standing: 'rejected', reason, decidedAt: now() })
      tellRefusal(backend, { memberId }, reason, '合伙人申请未通过')
      return `Refused ${name}.`
    },
  },
  'quit-partner': {
    usage: 'PHONE',
    does: 'a partner quits: their login and those of their employees end, nobody earns by their shops from then on, and you pay what is left',
    run(backend, phone = '') {
      const { store } = backend
      const partner = store.first(partners, { phone, active: true }) ?? refuse(`There is no partner with the phone "${phone}".`)
      const { id, name } = partner
      const team = store.all(employees, { partnerId: id })
      const left = dueTo(backend, [earner('partner', partner), ...team.map(employee => earner('employee', employee))])
      mustConfirm(`${name} quits, who leads a team of ${team.length}; shops won: ${store.count(entryApplications, { partnerId: id, standing: 'approved' })}. Their logins end, and nobody earns by these shops any more, unless \`reopen-partner ${phone}\` takes them back.`)
      store.change(partners, id, { active: false })
      store.change(employees, { partnerId: id }, { active: false })
      return listed([`${name} has quit.${left.length ? ' Transfer what is left, whatever the sum, and note it by `pay-employee`, which also lists it again:' : ' Nothing is left to pay.'}`, ...left], '')
    },
  },
  'reopen-partner': {
    usage: 'PHONE',
    does: 'a partner who has quit is back, with the shops that they won; they switch on in the app who of their employees goes on',
    run({ store }, phone = '') {
      if (store.has(partners, { phone, active: true })) refuse(`${phone} is a partner's login already. If that is a new account beside a former one, \`quit-partner ${phone}\` first.`)
      const former = store.all(partners, { phone }, { order: '-id' })
      // Whoever became one anew meanwhile has a second account.
      const partner = former.find(({ id: partnerId }) => store.has(entryApplications, { partnerId })) ?? former[0] ?? refuse(`Nobody with the phone "${phone}" was a partner.`)
      store.change(partners, partner.id, { active: true })
      return `${partner.name} is a partner in ${partner.city} again, with the former password. What shops paid meanwhile is shared with nobody.`
    },
  },
  'new-password': {
    usage: 'merchant|partner|employee PHONE',
    does: 'a new password for somebody who lost theirs; it is shown only now. A merchant is also known by their login or by their shop’s number',
    run({ store }, kind, name = '') {
      if (!name || !['merchant', 'partner', 'employee'].includes(kind ?? '')) refuse('Whose? Say merchant, partner or employee, and the phone.')
      const password = firstPassword()
      const changed = changedPassword(hashPassword(password))
      if (kind === 'merchant') {
        const { id, username, shopId, name: owner, phone } = merchantNamed(store, name)
        const shop = `shop ${shopId}, ${store.find(shops, shopId)?.name}`
        // One digit more is another shop, whose merchant would be logged out.
        if (shopNumberIn(name)) mustConfirm(`The merchant of ${shop}, is ${owner} (${phone}), whose password ends.`)
        store.change(merchants, id, changed)
        return `The merchant of ${shop}, logs in as ${username} with ${password}. Tell it only to ${owner}, at ${phone}.`
      }
      const table = kind === 'partner' ? partners : employees as unknown as typeof partners
      // Who has quit gets in no more, whatever their password.
      const person = store.first(table, { phone: name, active: true }) ?? refuse(`There is no ${kind} with the phone "${name}".`)
      store.change(table, person.id, changed)
      return `${person.name} logs in as ${name} with ${password}.`
    },
  },
} satisfies Commands

/** The town's own, unless it is said; contracts and shops go by its full name. */
function cityCalled(name?: string): string {
  const { homeCity } = settings()
  const named = (text: string) => cityNamed(text) ?? [districtNamed(text, homeCity)].find(code => code !== homeCity)
  const { city, district } = pathOf(name ? named(name) ?? named(`${name}市`) ?? refuse(`There is no city "${name}".`) : homeCity)
  return district || city
}

/** One phone may have several shops: each has a login of its own. */
function merchantNamed(store: Store, name: string): Merchant {
  const shopId = shopNumberIn(name)
  const [merchant, ...more] = store.all(merchants, shopId ? { shopId } : store.has(merchants, { username: name }) ? { username: name } : { phone: name })
  if (more.length) refuse(`"${name}" has several logins: ${[merchant, ...more].map(({ username, shopId }) => `${username} (shop ${shopId})`).join(', ')}. Say which.`)
  return merchant ?? refuse(`There is no merchant "${name}". Give a phone, a login or a shop's number.${numbersOf(store, name)}`)
}
