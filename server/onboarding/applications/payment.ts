/** Shops that want to be paid through the app; a new one asks for its place in the town in the same form. */
import { industryOf } from '../../../src/shared/industries'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { tellAccount } from '../../billing/settlement/account'
import { shopCategories } from '../../catalog/shops/categories'
import { newShopNumber } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { hashNewPassword } from '../../identity/accounts/passwords'
import { isScout, type ScoutCall, scoutOf } from '../partners/reach'
import { applicantOf } from './applicant'
import { takeDocuments } from './documents'
import { APPLICATIONS_AN_HOUR, isLoginTaken, refuseSecond } from './entry'
import { keepTold, shopInQuestion, withLegalId, type WonShop } from './on-behalf'
import { type DocumentType, entryApplications, type PaymentApplication, paymentApplications, type Standing } from './tables'

/** The form's own numbers for what the town has under others. */
const categoryNames: Record<number, string> = { 1: '餐饮美食', 2: '休闲娱乐', 3: '本地服务', 4: '购物零售', 5: '丽人美发' }

/** A merchant asks for their own shop; anybody else for a new one, which gets its account with the approval. */
export function applyWithAccount(call: Call<EntryForm & PaymentForm>) {
  const shopId = call.caller?.kind === 'merchant' ? call.ownShop.id : askForEntry(call)
  return askForPayment(call, shopId, {
    idcard_front: 'idcard_front_local', idcard_back: 'idcard_back_local', business_license: 'business_license_local', bank_card: 'bank_card_local',
  })
}

/** A merchant applies for their own shop, a partner or their employee for one that they won. */
export const applyForPayment = waitFor(
  (call: Call<WonShop & PaymentForm, 'merchant' | 'partner' | 'employee'>) => call.text('login_password') ? hashNewPassword(call.text('login_password')) : Promise.resolve(undefined),
  (call, passwordHash) => isScout(call) ? applyOnBehalf(call, passwordHash) : askForPayment(call, call.ownShop.id, formPhotos),
)

function applyOnBehalf(call: ScoutCall<WonShop & PaymentForm>, passwordHash?: string) {
  const { store } = call
  const entry = shopInQuestion(call, passwordHash)
  const application = askForPayment(withLegalId(call, entry), entry.shopId, { ...formPhotos, contact_id_doc_front: 'contact_id_doc_copy', contact_id_doc_back: 'contact_id_doc_copy_back' })
  store.change(paymentApplications, application.applyment_id, scoutOf(call))
  keepTold(store, entry, store.find(paymentApplications, application.applyment_id)!)
  return application
}

const formPhotos = {
  idcard_front: 'id_card_front', idcard_back: 'id_card_back', business_license: 'business_license', store_entrance: 'store_entrance', indoor_pic: 'indoor_pic',
} as const

interface EntryForm {
  contact_phone: string
  industry_code: string
  category_id?: Id
  store_name: string
  store_address: string
  description?: string
  business_hours?: string
  legal_person_name?: string
}

function askForEntry(call: Call<EntryForm>): number {
  const { store } = call
  const contactPhone = call.text('contact_phone') || refuse('请输入联系电话')
  const memberId = applicantOf(call)
  refuseSecond(call, contactPhone, memberId)
  if (isLoginTaken(store, contactPhone)) refuse('该手机号已开通商户账号，请登录后再申请')
  const industry = industryOf(call.text('industry_code')) ?? refuse('请选择经营业态')
  const category = shopCategories.find(({ name }) => name === categoryNames[call.number('category_id') ?? 0]) ?? refuse('请选择店铺分类')
  const shopId = newShopNumber(store)
  store.add(entryApplications, {
    shopId, memberId, contactPhone, username: contactPhone, type: industry.type, industryCode: industry.code, categoryId: category.id,
    name: call.text('store_name') || refuse('请输入店铺名称'),
    address: call.text('store_address') || refuse('请输入店铺地址'),
    intro: call.text('description'),
    hours: call.text('business_hours') || undefined,
    contactName: call.text('legal_person_name'),
    legalName: call.text('legal_person_name'),
    documents: {},
  })
  return shopId
}

interface PaymentForm {
  merchant_type?: string
  store_name: string
  store_address: string
  contact_phone: string
  legal_person_name: string
  legal_person_id: Id
  business_license_no?: string
  company_name?: string
  contact_name?: string
  contact_email?: string
  business_scene?: string
  business?: number
  id_card_valid_date?: string
  contact_type?: string
  contact_id_doc_type?: string
  contact_id_number?: string
  contact_period_begin?: string
  contact_period_end?: string
  account_holder: string
  bank_account: string
  bank_name: string
  bank_branch?: string
  bank_address_code?: string
  idcard_front_local?: string
  idcard_back_local?: string
  business_license_local?: string
  bank_card_local?: string
  id_card_front?: string
  id_card_back?: string
  business_license?: string
  store_entrance?: string
  indoor_pic?: string
  contact_id_doc_copy?: string
  contact_id_doc_copy_back?: string
  channel?: string
  submit_type?: number
}

function askForPayment(call: Call<PaymentForm>, shopId: ShopId, photos: Partial<Record<DocumentType, keyof PaymentForm>>) {
  const { store, backend: { locker } } = call
  call.limitLogin('payment applications', APPLICATIONS_AN_HOUR)
  // The newest takes the place of the one that waits, whose papers may be gone.
  store.remove(paymentApplications, { shopId, standing: 'pending' })
  const needed = (field: keyof PaymentForm, why: string) => call.text(field) || refuse(why)
  const { id } = store.add(paymentApplications, {
    shopId, memberId: applicantOf(call),
    merchantType: call.text('merchant_type') === 'enterprise' ? 'enterprise' : 'individual',
    storeName: needed('store_name', '请输入店铺名称'),
    storeAddress: needed('store_address', '请输入店铺地址'),
    contactPhone: needed('contact_phone', '请输入联系电话'),
    legalName: needed('legal_person_name', '请输入法人姓名'),
    legalId: locker.lock(needed('legal_person_id', '请输入法人身份证号').toUpperCase()),
    licenceNumber: call.text('business_license_no').toUpperCase(),
    companyName: call.text('company_name'), contactName: call.text('contact_name'), contactEmail: call.text('contact_email'),
    scene: call.text('business_scene'), trade: call.number('business'), idValidity: call.text('id_card_valid_date'),
    agent: call.text('contact_type') === 'SUPER' ? {
      document: call.text('contact_id_doc_type'), number: locker.lock(call.text('contact_id_number').toUpperCase()),
      from: call.text('contact_period_begin'), until: call.text('contact_period_end'),
    } : undefined,
    accountHolder: needed('account_holder', '请输入开户人姓名'),
    bankAccount: locker.lock(needed('bank_account', '请输入银行卡号')),
    bankName: needed('bank_name', '请输入开户银行'),
    bankBranch: call.text('bank_branch'), bankRegion: call.text('bank_address_code'),
    documents: takeDocuments(call, shopId, photos),
  })
  if (store.has(shops, shopId)) tellAccount(store, shopId, '已申请开通收款', [call.text('bank_name'), call.text('account_holder'), call.text('bank_account')])
  return { applyment_id: id, business_id: shopId }
}

const statusWords: Record<Standing, string> = { pending: 'PENDING', approved: 'APPROVED', rejected: 'REJECTED' }

export const latestStatus = (call: Call) => statusRecord(call.store.first(paymentApplications, ownOnes(call), '-id'))
export const statusOf = (call: Call) => statusRecord(call.store.first(paymentApplications, { ...ownOnes(call), id: call.pathId() }))

/** A merchant's are those of their shop, whoever sent them. */
function ownOnes(call: Call) {
  const { kind, id } = call.caller ?? refuse('请先登录', 401, { login_missing: 'member' })
  if (kind === 'merchant') return { shopId: call.merchant.shopId }
  if (kind === 'partner') return { partnerId: id }
  return kind === 'employee' ? { employeeId: id } : { memberId: call.member.id }
}

function statusRecord(application: PaymentApplication | undefined) {
  if (!application) refuse('暂无进件记录')
  const { id, standing, storeName, subMerchantId = '', reason = '', at, decidedAt } = application
  return {
    applyment_id: id, status: statusWords[standing], store_name: storeName, channel: 'wechat',
    sub_mch_id: subMerchantId, wx_sub_mch_id: subMerchantId, reject_reason: reason, created_at: at, audit_time: decidedAt,
  }
}
