/** A resident proves that a number is his by the code that was sent to it. */
import { randomInt } from 'node:crypto'
import { area, flat, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { renewPhone } from '../../loyalty/members/membership'
import { bindPhone } from '../accounts/changes'
import { members } from '../accounts/tables'
import { phoneCodes } from './tables'

declare module '../../core/calls' { interface Areas { phoneBinding: typeof phoneBindingAnswers } }
export const phoneBindingAnswers = area({
  authSendBindSms: post(sendCode),
  authBindPhone: post(bind),
})

const MINUTE = 60_000
const PHONE = /^1[3-9]\d{9}$/
const MOST_TRIES = 5
const CODES_AN_HOUR = 10

function phoneOf(call: Call<{ phone?: string }>): string {
  const phone = call.text('phone')
  return PHONE.test(phone) ? phone : refuse('请输入正确的手机号')
}

function sendCode(call: Call<{ phone?: string }>) {
  const { store, resident: { id: memberId } } = call
  const phone = phoneOf(call)
  const last = store.first(phoneCodes, { memberId })
  if (last && Math.abs(Date.now() - Date.parse(last.at)) < MINUTE) refuse('验证码已发送，请稍后再试')
  call.backend.limits.count(`phone code ${memberId}`, CODES_AN_HOUR)
  store.remove(phoneCodes, { memberId })
  store.add(phoneCodes, { memberId, phone, code: String(randomInt(1e6)).padStart(6, '0') })
}

/** A code is good for this resident and this number, for some minutes and a few tries. */
function bind(call: Call<{ phone?: string; code?: string }>) {
  const { store, resident: { id: memberId, phone: before } } = call
  const phone = phoneOf(call)
  const sent = store.first(phoneCodes, { memberId, phone })
  if (!sent || sent.tries >= MOST_TRIES || Date.now() - Date.parse(sent.at) > 5 * MINUTE) refuse('验证码已失效，请重新获取')
  if (sent.code !== call.text('code')) return countTry(call, sent)
  if (store.all(members, { phone }).some(({ id }) => id !== memberId)) refuse('该手机号已绑定其他账号')
  bindPhone(store, memberId, phone)
  if (before) renewPhone(store, memberId, before, phone)
  store.remove(phoneCodes, sent.id)
}

/** The try counts although it failed, so this is no refusal: that would forget it. */
function countTry({ store }: Call, { id, tries }: { id: number; tries: number }) {
  store.change(phoneCodes, id, { tries: tries + 1 })
  return flat({ status: 0, code: 1, msg: '验证码错误', message: '验证码错误' })
}
