/** The operator decides who becomes a partner, and helps whoever has lost a password. */
import { firstPassword } from '../../../src/shared/first-password'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, listed, mustConfirm, numbersOf, reasonIn, shopNumberIn } from '../../core/commands'
import { settings } from '../../core/settings'
import type { Store } from '../../core/store'
import { clockOf, MINUTE } from '../../core/town-time'
import { changedPassword, hashPassword } from '../../identity/accounts/passwords'
import { employees, members, type Merchant, merchants, partners } from '../../identity/accounts/tables'
import { cityNamed, districtNamed } from '../../tools/geography/address'
import { pathOf } from '../../tools/geography/regions'
import { tellRefusal } from '../applications/decide'
import { entryApplications } from '../applications/tables'
import { type PartnerApplication, partnerApplications } from './tables'

const now = () => new Date().toISOString()

function refusePartner(store: Store, phone: string) {
  const partner = store.first(partners, { phone, active: true })
  if (partner) refuse(`${partner.name}（${phone}）已经是${partner.city}的合伙人。他忘了密码的话：npm run town -- new-password partner ${phone}`)
}

/** By the phone, or by the application's number: anybody can write down a neighbour's phone. */
function waiting(store: Store, which = '', isMeant = (_: PartnerApplication) => false): PartnerApplication {
  const several = store.all(partnerApplications, { phone: which, standing: 'pending' })
  if (several.length > 1) {
    return several.find(isMeant) ?? refuse(`有几个人用 ${which} 申请。请打这个电话问清楚，再用申请编号代替手机号：${several.map(({ id, name, companyName }) => `${id} ${name}（${companyName}）`).join('、')}。`)
  }
  const [application = store.first(partnerApplications, { id: Number(which), standing: 'pending' })] = several
  if (application) return application
  refusePartner(store, which)
  return refuse(`没有手机号是“${which}”的人在等待审批。等待审批的合伙人：npm run town -- partners`)
}

export default {
  partners: {
    usage: '',
    does: '等待审批的合伙人',
    run: ({ store }) => listed(store.all(partnerApplications, { standing: 'pending' })
      .map(({ phone, name, companyName, companyAddress, capital }) => `${phone} ${name}：${companyName}，${companyAddress}，注册资本${capital}元`), '没有等待审批的合伙人。', `通过：npm run town -- approve-partner 手机号
拒绝：npm run town -- refuse-partner 手机号 原因`),
  },
  'approve-partner': {
    usage: '手机号 [城市]',
    does: '通过合伙人的申请；他在别的城市时，写上那个城市',
    run({ store }, which, city) {
      // Who logs in by a number has proven it.
      const { id, name, phone, memberId, companyName } = waiting(store, which, application => store.has(members, { id: application.memberId, phone: application.phone }))
      refusePartner(store, phone)
      const password = firstPassword()
      const partner = store.add(partners, { name, phone, memberId, companyName, city: cityCalled(city), passwordHash: hashPassword(password) })
      store.change(partnerApplications, id, { standing: 'approved', reason: '', decidedAt: now(), partnerId: partner.id })
      const isProven = store.has(members, { id: memberId, phone })
      return `${name} 成为${partner.city}的合伙人。通过错了：npm run town -- quit-partner ${phone}
请告诉他：登录的手机号 ${phone}，初始密码 ${password}。密码只显示这一次。${isProven ? '' : '\n这个号码没有验证过，请打过去，只在电话里告诉他密码。'}`
    },
  },
  'refuse-partner': {
    usage: '手机号 原因…',
    does: '拒绝合伙人的申请；他看得到原因，可以重新申请',
    run(backend, which, ...words) {
      const { id, name, memberId } = waiting(backend.store, which)
      const reason = reasonIn(words)
      backend.store.change(partnerApplications, id, { standing: 'rejected', reason, decidedAt: now() })
      tellRefusal(backend, { memberId }, reason, '合伙人申请未通过')
      return `已拒绝 ${name} 的合伙人申请。他看得到原因，可以重新申请。`
    },
  },
  'quit-partner': {
    usage: '手机号',
    does: '合伙人退出：他和他的员工不能再登录，他发展的店不再给任何人分成，剩下的收益由您付清',
    run({ store }, phone = '') {
      const { id, name } = store.first(partners, { phone, active: true }) ?? refuse(`没有手机号是“${phone}”的合伙人。`)
      mustConfirm(`${name} 退出以后，他和他的${store.count(employees, { partnerId: id })}位员工不能再登录，他发展的${store.count(entryApplications, { partnerId: id, standing: 'approved' })}家店不再给任何人分成。`)
      store.change(partners, id, { active: false })
      store.change(employees, { partnerId: id }, { active: false })
      return `${name} 已退出。停错了：npm run town -- reopen-partner ${phone}
欠他和员工的钱要付清，不满100元也要付。申请过的提现：npm run town -- withdrawals
别的收益：npm run town -- pay-employee`
    },
  },
  'reopen-partner': {
    usage: '手机号',
    does: '退出的合伙人回来，他发展的店也还给他',
    run({ store }, phone = '') {
      if (store.has(partners, { phone, active: true })) refuse(`${phone} 已经是合伙人。这是他后来新开的账号、要换回以前那个的话，先执行：npm run town -- quit-partner ${phone}`)
      const former = store.all(partners, { phone }, { order: '-id' })
      // Whoever became one anew meanwhile has a second account.
      const partner = former.find(({ id: partnerId }) => store.has(entryApplications, { partnerId })) ?? former[0] ?? refuse(`没有手机号是“${phone}”的人当过合伙人。`)
      store.change(partners, partner.id, { active: true })
      return `${partner.name} 又是${partner.city}的合伙人，用原来的密码登录。他的员工要由他在App里启用。停用期间商户付的钱，不再分成。`
    },
  },
  'new-password': {
    usage: 'merchant|partner|employee 手机号',
    does: '有人忘了密码，给他换一个：merchant 商户（也可以写登录名或店铺编号），partner 合伙人，employee 合伙人的员工',
    run({ store }, kind, name = '') {
      if (!name || !['merchant', 'partner', 'employee'].includes(kind ?? '')) refuse('请写明是谁：merchant（商户）、partner（合伙人）或 employee（合伙人的员工），后面写手机号。')
      const password = firstPassword()
      const changed = changedPassword(hashPassword(password))
      if (kind === 'merchant') {
        const merchant = merchantNamed(store, name)
        const { id, username, shopId, name: owner, phone } = merchant
        const shop = `${shopId} ${store.find(shops, shopId)?.name}`
        // One digit more is another shop, whose merchant would be logged out.
        const doubt = (shopNumberIn(name) ? `${shop} 的商户是 ${owner}（${phone}），他现在的密码会失效。` : '') + justChanged(merchant)
        if (doubt) mustConfirm(doubt)
        store.change(merchants, id, changed)
        return `${shop} 的新密码是 ${password}，登录名 ${username}。原来的密码已失效。请打 ${phone}，只告诉 ${owner} 本人。`
      }
      const table = kind === 'partner' ? partners : employees as unknown as typeof partners
      // Who has quit gets in no more, whatever their password.
      const person = store.first(table, { phone: name, active: true }) ?? refuse(`没有手机号是“${name}”的${kind === 'partner' ? '合伙人' : '合伙人员工'}。`)
      const doubt = justChanged(person)
      if (doubt) mustConfirm(doubt)
      store.change(table, person.id, changed)
      return `${person.name} 的新密码是 ${password}，用手机号 ${name} 登录。原来的密码已失效。请打这个号码，只告诉他本人。`
    },
  },
} satisfies Commands

const A_WHILE = 30 * MINUTE

/** The operator has told somebody a password, and the same command once more would end it. Who changed theirs in the app knows it. */
function justChanged({ passwordChange }: Pick<Merchant, 'passwordChange'>): string {
  const at = passwordChange && !passwordChange.by ? passwordChange.at * 1000 : 0
  return Date.now() - at < A_WHILE ? `${clockOf(at)} 刚给他换过密码或者手机号。已经告诉他的新密码，再换一次就失效。` : ''
}

/** The town's own, unless it is said; contracts and shops go by its full name. */
function cityCalled(name?: string): string {
  const { homeCity } = settings()
  const named = (text: string) => cityNamed(text) ?? [districtNamed(text, homeCity)].find(code => code !== homeCity)
  const { city, district } = pathOf(name ? named(name) ?? named(`${name}市`) ?? refuse(`没有找到城市“${name}”。`) : homeCity)
  return district || city
}

/** One phone may have several shops: each has a login of its own. */
function merchantNamed(store: Store, name: string): Merchant {
  const shopId = shopNumberIn(name)
  const [merchant, ...more] = store.all(merchants, shopId ? { shopId } : store.has(merchants, { username: name }) ? { username: name } : { phone: name })
  if (more.length) refuse(`“${name}”有几家店，请用登录名代替手机号：${[merchant, ...more].map(({ username, shopId }) => `${username}（${shopId} ${store.find(shops, shopId)?.name}）`).join('、')}。`)
  return merchant ?? refuse(numbersOf(store, name) || `没有找到商户“${name}”。请写他的手机号、登录名或店铺编号。`)
}
