/** Residents bind their phone number. Where another account holds it, they are back in that one, with what they have collected since. */
import { operator } from '../../../src/legal/operator'
import { area, login, post } from '../../core/area'
import { type Call, refuse, type Switch } from '../../core/call'
import { loginAs } from '../accounts'
import { bindPhone, noteJoined } from '../accounts/changes'
import { holderOf, type PhoneProof, provenPhone, sendCode } from './codes'

declare module '../../core/calls' { interface Areas { phoneBinding: typeof phoneBindingAnswers } }
export const phoneBindingAnswers = area({
  authSendBindSms: post(sendCode),
  authBindPhone: login(bind),
})

function bind(call: Call<PhoneProof & { is_mine?: Switch }>) {
  const { store, resident } = call
  const phone = provenPhone(call)
  // Whoever finds a phone would have the account for good.
  if (resident.phone && resident.phone !== phone) refuse(`您的账号已绑定手机号。要换号码，请联系${operator.company}：${operator.email}`)
  const holder = holderOf(call, phone)
  if (holder && holder.id !== resident.id) {
    call.backend.takeAlong(store, resident, holder)
    noteJoined(store, resident.id, holder.id)
  }
  const own = holder ?? resident
  bindPhone(store, own.id, phone)
  return loginAs(call, { ...own, phone, openid: resident.openid })
}
