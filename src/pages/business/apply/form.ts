/** The application of a shop that names its bank account too, and what of it is still missing. */
import { firstMissing } from '@/utils/missing'

export const emptyForm = () => ({
  store_name: '',
  contact_phone: '',
  category_id: '' as number | '',
  industry_code: '',
  store_address: '',
  open_time: '',
  close_time: '',
  description: '',
  legal_person_name: '',
  legal_person_id: '',
  account_holder: '',
  bank_account: '',
  bank_name: '',
  bank_branch: '',
})
type ShopForm = ReturnType<typeof emptyForm>

/** The photos are sent with the application; until then they are local. */
export const emptyPhotos = () => ({ idcard_front_local: '', idcard_back_local: '', business_license_local: '', bank_card_local: '' })

/** These numbers are the form's own. */
export const categories = ['餐饮美食', '休闲娱乐', '生活服务', '购物零售', '丽人美业'].map((name, index) => ({ value: index + 1, name }))

/** What each step needs, in the order in which it is asked for. */
const needed: { [Field in keyof ShopForm]?: string }[] = [
  { store_name: '请输入店铺名称', contact_phone: '请输入联系电话', category_id: '请选择店铺分类', industry_code: '请选择经营业态', store_address: '请输入店铺地址' },
  { legal_person_name: '请输入法人姓名', legal_person_id: '请输入法人身份证' },
  { account_holder: '请输入开户人姓名', bank_account: '请输入银行卡号', bank_name: '请输入开户银行' },
]

export const missingIn = (form: ShopForm, step: number) => firstMissing(form, needed[step])
