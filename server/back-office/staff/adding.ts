/** A new member of a shop's staff, with their code. */
import { randomBytes } from 'node:crypto'
import { offerTechnician } from '../../catalog/shops/changes'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { makerOf, withFirstPassword } from '../../identity/accounts/first-password'
import { changedPassword } from '../../identity/accounts/passwords'
import { staff } from '../../identity/accounts/tables'
import { staffRecord } from './record'

const LONGEST = 20

export const addStaff = withFirstPassword((call: MerchantCall<{ phone?: string; name: string; staff_position?: string }>, { password, passwordHash }) => {
  const { store, ownShop: { id: shopId } } = call
  const phone = call.text('phone')
  if (!/^1\d{10}$/.test(phone)) refuse('请输入正确的手机号')
  const addedBy = makerOf(call) ?? null
  const working = store.first(staff, { shopId, phone, removedAt: null })
  if (working && (!addedBy || working.addedBy !== addedBy)) refuse('该手机号已是本店员工')
  // Who was deleted, often for a forgotten password, gets her record back: her code hangs on posters.
  const known = working ?? store.first(staff, { shopId, phone }, '-id')
  const told = { addedBy, name: shortText(call, '姓名', 'name') || refuse('请输入员工姓名'), position: shortText(call, '职位', 'staff_position') }
  if (known) store.change(staff, known.id, { ...told, ...changedPassword(passwordHash), active: true, removedAt: null })
  const person = store.find(staff, known?.id) ?? store.add(staff, { ...told, shopId, phone, passwordHash, staffCode: newCode(store) })
  offerTechnician(store, person)
  return { staff: staffRecord(call, person), initial_password: password }
})

function shortText(call: Call<{ name?: string; staff_position?: string }>, label: string, name: 'name' | 'staff_position'): string {
  const text = call.text(name)
  return text.length > LONGEST ? refuse(`${label}不能超过${LONGEST}字`) : text
}

function newCode(store: Store): string {
  const staffCode = `BS_${randomBytes(4).toString('hex').toUpperCase()}`
  return store.has(staff, { staffCode }) ? newCode(store) : staffCode
}
