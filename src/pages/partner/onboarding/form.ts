/** What the payment service asks of a shop, in its own words, and what of it is still missing. */
import type { BankAccount } from '@/components/BankAccountRows.vue'
import type { DataOf } from '@/types/call'
import { firstMissing } from '@/utils/missing'

const option = <Value>(value: Value, name: string) => ({ value, name })

export const merchantTypes = [option('individual', '个体工商户'), option('enterprise', '企业商户')]
export const bizTypes = [option(1, '餐饮'), option(3, '零售'), option(4, '食品生鲜'), option(2, '电商平台'), option(7, '咨询/娱乐票务'), option(10, '房产中介')]
export const businessScenes = [option('STORE', '线下门店'), option('ONLINE', '线上电商'), option('BOTH', '线上线下结合')]
export const businessList = ['零售批发', '餐饮', '交通出行', '生活娱乐', '教育', '医疗', '金融', '其他'].map((name, index) => option(index + 1, name))
export const contactTypes = [option('LEGAL', '法人'), option('SUPER', '经办人')]
export const contactIdDocTypes = [
  option('IDENTIFICATION_TYPE_IDCARD', '身份证'),
  option('IDENTIFICATION_TYPE_OVERSEAS_CHINESE_PASSPORT', '护照'),
  option('IDENTIFICATION_TYPE_HONGKONG_MACAO_PASS', '港澳居民来往内地通行证'),
  option('IDENTIFICATION_TYPE_TAIWAN_PASS', '台湾居民来往大陆通行证'),
]
export const bankList = [
  '工商银行', '农业银行', '中国银行', '建设银行', '交通银行', '邮政储蓄银行', '招商银行', '浦发银行', '民生银行', '兴业银行',
  '光大银行', '中信银行', '华夏银行', '平安银行', '广发银行', '北京银行', '上海银行', '宁波银行', '其他银行',
].map(name => option(name, name))

export const emptyForm = () => ({
  merchant_type: 'individual', business_type: undefined as number | undefined, industry_code: '',
  store_name: '', company_name: '', contact_phone: '', contact_name: '', contact_email: '', store_address: '',
  business_scene: 'STORE', merchant_category_code: '', business: 1,
  contact_type: 'LEGAL', legal_person_name: '', legal_person_id: '', id_card_valid_date: '', business_license_no: '',
  contact_id_doc_type: 'IDENTIFICATION_TYPE_IDCARD', contact_id_number: '', contact_period_begin: '', contact_period_end: '',
  account_holder: '', bank_account: '', bank_name: '', bank_address: '', bank_address_code: '', bank_branch: '',
  login_username: '', login_password: '',
} satisfies BankAccount & Record<string, unknown>)
export type OnboardingForm = ReturnType<typeof emptyForm>

/** The shop's record, as the backend gives it to whoever looks after it. */
export type LoadedShop = Partial<DataOf<`GET /api/partner-api/business/${string}`>>

/** What the record lacks stays as the form begins. */
export function filledForm({ name, phone, address, ...loaded }: LoadedShop): OnboardingForm {
  const form = emptyForm()
  const known = Object.fromEntries(Object.entries(loaded).filter(([field, value]) => field in form && value)) as Partial<OnboardingForm>
  const business = bizTypes.find(({ value }) => value === known.business_type)?.value ?? form.business
  return { ...form, ...known, business, store_name: name ?? '', contact_phone: loaded.contact_phone || phone || '', store_address: address ?? '' }
}

/** Of a number on record they see a mask, which stands for it. */
const isIdCard = (number: string) => number.length === 18 || number.includes('*')

export const hasStore = ({ business_scene }: OnboardingForm) => business_scene !== 'ONLINE'
export const hasAgent = ({ contact_type }: OnboardingForm) => contact_type === 'SUPER'

interface Known {
  isNew: boolean
  isEdit: boolean
  isChecked: boolean
  /** Whether a document was photographed, or is on record. */
  has: (document: string) => boolean
}

export function missingIn(form: OnboardingForm, step: number, { isNew, isEdit, isChecked, has }: Known): string | undefined {
  const first = (checks: [isThere: unknown, why: string][]) => checks.find(([isThere]) => !isThere)?.[1]
  const needsPhotos = hasStore(form) && !isEdit
  if (step === 0) {
    return first([
      [form.store_name, '请输入店铺名称'], [!isNew || form.industry_code, '请选择经营业态'], [form.contact_phone.length === 11, '请输入正确的联系电话'],
      [form.contact_name, '请输入联系人姓名'], [form.store_address, '请输入店铺地址'],
      [!needsPhotos || has('store_entrance'), '线下门店场景必须上传门头照片'], [!needsPhotos || has('indoor_pic'), '线下门店场景必须上传店内环境照片'],
    ])
  }
  if (step === 1) {
    if (isChecked) return first([[form.legal_person_name, '请输入法人姓名'], [!form.legal_person_id || isIdCard(form.legal_person_id), '请输入正确的身份证号']])
    return first([
      [form.legal_person_name, '请输入法人姓名'], [isIdCard(form.legal_person_id), '请输入正确的身份证号'], [form.id_card_valid_date, '请输入身份证有效期'],
      [has('idcard_front'), '请上传身份证正面'], [has('idcard_back'), '请上传身份证背面'], [has('business_license'), '请上传营业执照'], [form.business_license_no, '请输入统一社会信用代码'],
    ])
  }
  return isEdit ? undefined : firstMissing(form, { account_holder: '请输入开户人姓名', bank_account: '请输入银行卡号', bank_name: '请输入开户银行' })
}

/** Looked at after the documents were sent, as the form may have been changed meanwhile. */
export function missingAtLast(form: OnboardingForm): string | undefined {
  if (form.bank_account.length < 16) return '请填写正确的银行卡号'
  return firstMissing(form, { account_holder: '请填写开户人姓名', bank_name: '请填写开户银行', bank_address_code: '请选择开户银行所在省市' })
}

/** What an edit may change. */
export const editBody = (form: OnboardingForm, media: Record<string, string>) => ({
  name: form.store_name, phone: form.contact_phone, address: form.store_address, business_type: form.business_type, business_scene: form.business_scene,
  contact_name: form.contact_name, contact_phone: form.contact_phone, legal_person_name: form.legal_person_name, legal_person_id: form.legal_person_id,
  id_card_valid_date: form.id_card_valid_date, company_name: form.company_name, business_license_no: form.business_license_no, business_license_media_id: media.business_license,
  idcard_front_media_id: media.idcard_front, idcard_back_media_id: media.idcard_back, merchant_category_code: form.merchant_category_code, login_username: form.login_username,
})

/** Some fields go out under two names; those of an agent or a new shop only where there is one. */
export function applicationBody(form: OnboardingForm, media: Record<string, string>, isNew: boolean) {
  const {
    business_type, industry_code, login_username, login_password, contact_id_doc_type, contact_id_number, contact_period_begin, contact_period_end,
    bank_address: _shownOnly, merchant_category_code: _ofTheRecord, ...fields
  } = form
  return {
    ...fields,
    ...isNew && { business_type: business_type ?? 1, industry_code, login_account: login_username, login_password },
    ...hasAgent(form) && {
      contact_id_doc_type, contact_id_number, contact_period_begin, contact_period_end, contact_id_doc_copy: media.contact_id_doc_front,
      contact_id_doc_copy_back: media.contact_id_doc_back,
    },
    business_hours: '', account_name: form.account_holder, account_number: form.bank_account,
    id_card_front: media.idcard_front, id_card_back: media.idcard_back, business_license: media.business_license,
    store_entrance: media.store_entrance ?? '', indoor_pic: media.indoor_pic ?? '',
    channel: 'wechat',
  }
}
