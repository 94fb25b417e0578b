/** The operator decides who becomes a partner, and helps whoever has lost a password. */
import { firstPassword } from '../../../src/shared/first-password'
import { type Backend, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { type Commands, listed } from '../../core/commands'
import { changedPassword, hashPassword } from '../../identity/accounts/passwords'
import { employees, merchants, partners } from '../../identity/accounts/tables'
import { tellRefusal } from '../applications/decide'
import { partnerApplications } from './tables'

const now = () => new Date().toISOString()
const waiting = ({ store }: Backend, phone = '') =>
  store.first(partnerApplications, { phone, standing: 'pending' }) ?? refuse(`Nobody with the phone "${phone}" waits to become a partner; \`partners\` lists them.`)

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
    run(backend, phone, city = '咸宁市') {
      const { store } = backend
      const { id, name, memberId, companyName } = waiting(backend, phone)
      if (store.has(partners, { phone })) refuse(`${phone} is a partner already.`)
      const password = firstPassword()
      const partner = store.add(partners, { name, phone: phone!, memberId, companyName, city, passwordHash: hashPassword(password) })
      store.change(partnerApplications, id, { standing: 'approved', reason: '', decidedAt: now(), partnerId: partner.id })
      return `${name} logs in as ${phone} with ${password}.`
    },
  },
  'refuse-partner': {
    usage: 'PHONE REASON',
    does: 'the application is refused; the applicant is told why and can apply again',
    run(backend, phone, ...words) {
      const { id, name, memberId } = waiting(backend, phone)
      const reason = words.join(' ') || refuse('Why? The applicant is told.')
      backend.store.change(partnerApplications, id, { standing: 'rejected', reason, decidedAt: now() })
      tellRefusal(backend, { memberId }, reason, '合伙人申请未通过')
      return `Refused ${name}.`
    },
  },
  'new-password': {
    usage: 'merchant|partner|employee PHONE',
    does: 'a new password for somebody who lost theirs; it is shown only now',
    run({ store }, kind, phone) {
      const table = choiceOf({ merchant: merchants, partner: partners, employee: employees }, kind ?? '') ?? refuse('Whose? Say merchant, partner or employee, and the phone.')
      const password = firstPassword()
      const changed = store.change(table as typeof partners, { phone }, changedPassword(hashPassword(password)))
      return changed ? `${phone} logs in with ${password}.` : refuse(`There is no ${kind} with the phone "${phone}".`)
    },
  },
} satisfies Commands
