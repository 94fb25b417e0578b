/** A shop's application to be paid through the app, and what of it is still missing. */
import { authStore } from '@/utils/identity/auth'
import { firstMissing } from '@/utils/missing'

/** Starts with what the phone knows of the shop. */
export function newForm() {
  const { business_id = null, business_name = '', contact_phone = '' } = authStore.getMerchantInfo() ?? {}
  return {
    business_id,
    merchant_type: 'individual' as 'individual' | 'enterprise',
    store_name: business_name,
    store_address: '',
    contact_phone,
    channel: 'wechat',
    legal_person_name: '',
    legal_person_id: '',
    id_card_front: '',
    id_card_back: '',
    business_license: '',
    business_license_no: '',
    account_holder: '',
    bank_account: '',
    bank_name: '',
    bank_branch: '',
    store_entrance: '',
    indoor_pic: '',
  }
}
export type PaymentForm = ReturnType<typeof newForm>

const needed: { [Field in keyof PaymentForm]?: string }[] = [
  { store_name: '请输入店铺名称', store_address: '请输入店铺地址', contact_phone: '请输入联系电话', store_entrance: '请上传门店门头照', indoor_pic: '请上传店内环境照' },
  { legal_person_name: '请输入法人姓名', legal_person_id: '请输入法人身份证号', id_card_front: '请上传身份证正面', id_card_back: '请上传身份证背面', business_license: '请上传营业执照' },
  { account_holder: '请输入开户人姓名', bank_account: '请输入银行卡号', bank_name: '请输入开户银行' },
]

export const missingIn = (form: PaymentForm, step: number) => firstMissing(form, needed[step])
