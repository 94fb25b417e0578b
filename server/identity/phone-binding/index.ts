/** Residents bind their phone number. Where another account holds it, they are back in that one, with what they have collected since. */
import { area, login, post } from '../../core/area'
import { type Call, refuse, type Switch } from '../../core/call'
import { renewPhone } from '../../loyalty/members/membership'
import { loginAs } from '../accounts'
import { bindPhone, noteJoined } from '../accounts/changes'
import { holderOf, provenPhone, sendCode } from './codes'

declare module '../../core/calls' { interface Areas { phoneBinding: typeof phoneBindingAnswers } }
export const phoneBindingAnswers = area({
  authSendBindSms: post(sendCode),
  authBindPhone: login(bind),
})

function bind(call: Call<{ phone?: string; code?: string; is_mine?: Switch }>) {
  const { store, resident } = call
  const phone = provenPhone(call)
  const holder = holderOf(call, phone)
  if (holder && holder.id !== resident.id) {
    // Two people who both have a number are two people.
    if (resident.phone) refuse('该手机号已绑定其他账号')
    call.backend.takeAlong(store, resident, holder)
    noteJoined(store, resident.id, holder.id)
  } else if (resident.phone) {
    renewPhone(store, resident.id, resident.phone, phone)
  }
  const own = holder ?? resident
  bindPhone(store, own.id, phone)
  return loginAs(call, { ...own, phone, openid: resident.openid })
}
