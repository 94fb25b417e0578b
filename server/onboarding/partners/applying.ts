/** Becoming a partner: a resident asks, the operator decides. */
import { type Call, refuse } from '../../core/call'
import { timeText } from '../../core/town-time'
import { partnerApplications } from './tables'

const statusNumbers = { pending: 0, approved: 1, rejected: 2 }
const LARGEST_CAPITAL = 1e12

interface CompanyForm {
  phone?: string
  registered_capital?: number
  name: string
  company_name: string
  company_address: string
}

export function applyAsPartner(call: Call<CompanyForm>) {
  const { store, resident: { id: memberId } } = call
  const phone = call.text('phone')
  if (!/^1[3-9]\d{9}$/.test(phone)) refuse('请输入正确的手机号')
  const capital = call.number('registered_capital') ?? 0
  if (capital <= 0 || capital > LARGEST_CAPITAL) refuse('请输入正确的注册资本')
  if (store.has(partnerApplications, { memberId, standing: 'pending' })) refuse('您已有申请在审核中，请耐心等待')
  store.add(partnerApplications, {
    memberId, phone, capital: Math.round(capital),
    name: call.text('name') || refuse('请输入姓名'),
    companyName: call.text('company_name') || refuse('请输入公司名称'),
    companyAddress: call.text('company_address') || refuse('请输入公司地址'),
  })
}

export const listApplications = ({ store, member }: Call) => ({
  list: store.all(partnerApplications, { memberId: member.id }, { order: '-id' }).map(({ id, name, phone, companyName, companyAddress, capital, standing, reason, at }) => ({
    id, name, phone, company_name: companyName, company_address: companyAddress, registered_capital: capital,
    status: statusNumbers[standing], reject_reason: reason, created_at: timeText(at),
  })),
})
