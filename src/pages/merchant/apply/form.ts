/** What an applicant tells of their shop, and what of it is still missing. */
import type { Id } from '@/types/id'
import type { BusinessType } from '@/types/shop'

export const emptyForm = () => ({
  name: '',
  desc: '',
  cid: 0 as Id,
  business_type: 1 as BusinessType,
  pic: '',
  linkman: '',
  linktel: '',
  tel: '',
  open_time: '',
  close_time: '',
  un: '',
  pwd: '',
  license_url: '',
  legal_id_front_url: '',
  legal_id_back_url: '',
  legal_name: '',
  legal_id_no: '',
  contract_record_ids: [] as string[],
})
export type ApplicationForm = ReturnType<typeof emptyForm>

export const emptyPlace = () => ({ address: '', latitude: 0, longitude: 0, district_code: '', city_code: '' })

/** The first thing that is missing, in the order of the page. */
export function missingIn(form: ApplicationForm, address: string): string | undefined {
  const checks: [isThere: unknown, why: string][] = [
    [form.name, '请输入店铺名称'],
    [form.desc, '请输入店铺简介'],
    [form.cid, '请选择经营类目'],
    [form.business_type, '请选择经营类型'],
    [form.pic, '请上传店铺Logo'],
    [form.linkman, '请输入联系人'],
    [/^1\d{10}$/.test(form.linktel), '请输入正确的联系手机'],
    [form.tel, '请输入客服电话'],
    [address, '请选择地址'],
    [form.un, '请输入登录账号'],
    [form.pwd.length >= 6, '密码至少6位'],
    [form.license_url, '请上传营业执照'],
    [form.legal_id_front_url, '请上传法人身份证正面'],
    [form.legal_id_back_url, '请上传法人身份证背面'],
    [form.legal_name, '请输入法人姓名'],
    [/^\d{17}[\dXx]$/.test(form.legal_id_no), '请输入正确的身份证号'],
    [form.contract_record_ids.length, '请先完成电子签约'],
  ]
  return checks.find(([isThere]) => !isThere)?.[1]
}
