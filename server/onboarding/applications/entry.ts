/** Shops that want to be in the town. */
import type { Id } from '../../../src/types/id'
import type { MemberId } from '../../../src/types/numbers'
import { shopCategories } from '../../catalog/shops/categories'
import { newShopNumber } from '../../catalog/shops/changes'
import type { BusinessType } from '../../catalog/shops/tables'
import { flat, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { hashNewPassword } from '../../identity/accounts/passwords'
import { employees, members, merchants, partners } from '../../identity/accounts/tables'
import { placeToKeep } from '../../tools/geography/place'
import { lookAfter } from '../partners/reach'
import { applicantOf } from './applicant'
import { reject } from './decide'
import { takeDocuments } from './documents'
import { takeSignatures } from './signing'
import { type EntryApplication, entryApplications, type Standing } from './tables'

const SHORTEST_PASSWORD = 6
const LONGEST_INTRO = 200
export const APPLICATIONS_AN_HOUR = 10
const statusNumbers: Record<Standing, number> = { pending: 1, approved: 2, rejected: 3 }

export const applicationCategories = () => shopCategories.map(({ id, name }) => ({ id, name }))

/** What a login has applied for, else what was applied for with the phone that it has proven: whose shop any other number belongs to, nobody learns. */
export function applyStatus(call: Call<{ phone?: string }>) {
  const { store } = call
  const memberId = applicantOf(call) ?? refuse('请先登录', 401)
  const contactPhone = store.find(members, memberId)?.phone
  const own = store.first(entryApplications, { memberId }, '-id')
  const last = own || contactPhone && store.first(entryApplications, { contactPhone }, '-id') || undefined
  return flat({
    apply_status: last ? statusNumbers[last.standing] : 0, business_name: last?.name ?? '', business_id: last?.shopId ?? 0,
    reject_reason: last?.standing === 'rejected' ? last.reason ?? '' : '',
    can_replace: last !== undefined && mayBeStrangers(last, memberId),
  })
}

/** Somebody may only have typed the number of its owner, who is free to apply in their place. What a partner's people sent for the owner stays. */
const mayBeStrangers = ({ memberId, standing, onBehalf }: EntryApplication, owner: MemberId) => standing === 'pending' && !onBehalf && memberId !== owner

interface EntryForm {
  un: string
  pwd: string
  name: string
  desc: string
  business_type: number | string
  cid: Id
  pic: string
  linkman: string
  linktel: string
  tel: string
  address: string
  latitude?: number
  longitude?: number
  district_code?: string
  business_hours?: string
  legal_name: string
  legal_id_no: string
  contract_record_ids?: string[]
  partner_id?: Id
  employee_id?: Id
  license_url?: string
  legal_id_front_url?: string
  legal_id_back_url?: string
}

export const applyForEntry = waitFor(
  async (call: Call<EntryForm>) => {
    const password = call.text('pwd')
    return password.length < SHORTEST_PASSWORD ? refuse(`密码至少${SHORTEST_PASSWORD}位`) : hashNewPassword(password)
  },
  (call, passwordHash) => {
    const { store } = call
    const needed = (field: keyof EntryForm, why: string, form = /./s) => form.test(call.text(field)) ? call.text(field) : refuse(why)
    const contactPhone = needed('linktel', '请输入正确的联系手机', /^1\d{10}$/)
    const username = needed('un', '请输入登录账号')
    const shopId = newShopNumber(store)
    const signerId = takeSignatures(call, shopId)
    const memberId = applicantOf(call) ?? signerId
    const credit = creditOf(call)
    lookAfter(store, credit.employeeId, shopId)
    refuseSecond(call, contactPhone, memberId)
    if (isLoginTaken(store, username, contactPhone)) refuse('该登录账号已被使用，请换一个')
    store.add(entryApplications, {
      shopId, username, passwordHash, contactPhone, memberId, ...credit,
      name: needed('name', '请输入店铺名称'),
      intro: needed('desc', '请输入店铺简介').slice(0, LONGEST_INTRO),
      type: call.count('经营类型', 1, 4, 'business_type') as BusinessType | undefined ?? refuse('请选择经营类型'),
      categoryId: shopCategories.find(({ id }) => id === call.number('cid'))?.id ?? refuse('请选择经营类目'),
      logo: call.picture('pic') || refuse('请上传店铺Logo'),
      contactName: needed('linkman', '请输入联系人'),
      servicePhone: needed('tel', '请输入客服电话'),
      address: needed('address', '请选择地址'),
      ...placeToKeep(call),
      districtCode: call.text('district_code'),
      hours: call.text('business_hours') || undefined,
      legalName: needed('legal_name', '请输入法人姓名'),
      legalId: call.backend.locker.lock(needed('legal_id_no', '请输入正确的身份证号', /^\d{17}[\dXx]$/).toUpperCase()),
      documents: takeDocuments(call, shopId, { business_license: 'license_url', idcard_front: 'legal_id_front_url', idcard_back: 'legal_id_back_url' }),
    })
  },
)

/** One application of a person waits at a time, and a phone leads to one shop. Strangers have many phones, but not many addresses. */
export function refuseSecond(call: Pick<Call, 'backend' | 'store' | 'caller' | 'limitStrangers' | 'limitLogin'>, contactPhone: string, memberId?: MemberId) {
  const { store } = call
  // Before anything is said of a phone.
  call.limitStrangers('applications', APPLICATIONS_AN_HOUR)
  call.limitLogin('applications', APPLICATIONS_AN_HOUR)
  const isOwner = memberId !== undefined && store.find(members, memberId)?.phone === contactPhone
  const waiting = store.all(entryApplications, { contactPhone, standing: 'pending' })
  const replaced = isOwner ? waiting.filter(sent => mayBeStrangers(sent, memberId)) : []
  for (const { shopId } of replaced) reject(call.backend, shopId, '这个手机号的主人自己申请了')
  const why = '您已有入驻申请在审核中，请耐心等待'
  if (memberId && store.has(entryApplications, { memberId, standing: 'pending' })) refuse(why)
  if (waiting.length > replaced.length) refuse(isOwner || call.caller?.kind === 'employee' ? why : `${why}。不是您申请的，请用这个手机号登录后再申请`)
  if (store.has(merchants, { phone: contactPhone })) refuse(`该手机号已开通商户账号，${isOwner ? '再开一家店，联系手机请填另一个号码' : '请登录后再申请'}`)
}

/** Merchants log in with their phone too: nobody takes somebody else's as their name. */
export const isLoginTaken = (store: Store, username: string, contactPhone = username) =>
  /^1\d{10}$/.test(username) && username !== contactPhone
  || store.has(merchants, { username }) || store.has(merchants, { phone: username }) || store.has(entryApplications, { username, standing: 'pending' })

/** Who won the shop for the town. */
function creditOf(call: Call<{ employee_id?: Id; partner_id?: Id }>) {
  const employee = call.store.find(employees, call.number('employee_id'))
  return { employeeId: employee?.id, partnerId: employee?.partnerId ?? call.store.find(partners, call.number('partner_id'))?.id }
}
