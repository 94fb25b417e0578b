/** A number is proven by the code that was sent to it, with a login or without. */
import { randomInt } from 'node:crypto'
import { lt } from 'drizzle-orm'
import { type Backend, type Call, refuse, type Switch } from '../../core/call'
import { isSampleTown } from '../../core/sample'
import { DAY, HOUR } from '../../core/town-time'
import { renewPhone } from '../../loyalty/members/membership'
import { bindPhone } from '../accounts/changes'
import { type Member, members } from '../accounts/tables'
import { sendSms } from './sms'
import { smsCodes } from './tables'

declare module '../../core/call' {
  interface Settings {
    /** The service that sends codes to phones; without it the town's own command shows them. */
    sms?: string
  }
}

const MINUTE = 60_000
/** Where nothing sends them, the operator has to read first who asks for one. */
const goodFor = ({ settings: { sms } }: Backend) => sms ? 5 * MINUTE : HOUR
const VOID = '验证码已失效，请重新获取'
/** For each code. Strangers who guess may use them up: one more of each sender is heard, also of whoever reads it on their phone. */
const MOST_TRIES = 5
/** In an hour to a number, as one sender may ask for them. Once as many went there, only new ones follow, whoever asks. */
const MOST_MESSAGES = 10
/** In a day from one sender, which may be a whole quarter: each costs the operator money, and who only plays with them never types one in. */
const UNUSED = 300
const unusedFrom = (sender: string) => `unused codes from ${sender}`
/** No carrier gives a number to somebody else sooner after it was given up. */
const GIVEN_ANEW = 90 * DAY
export const isPhone = (text: string) => /^1[3-9]\d{9}$/.test(text)

function phoneIn(call: Call<{ phone?: string }>): string {
  const phone = call.text('phone')
  return isPhone(phone) ? phone : refuse('请输入正确的手机号')
}

/** The sample's town has no service for short messages: there alone the phone shows the code itself. In another town without one its operator tells it. */
export function sendCode(call: Call<{ phone?: string }>) {
  const { store, backend, sender: from } = call
  const phone = phoneIn(call)
  const last = store.first(smsCodes, { phone, from }, '-id')
  if (last && Math.abs(Date.now() - Date.parse(last.at)) < MINUTE) refuse('验证码已发送，请稍后再试')
  backend.limits.count(`codes to ${phone} from ${from}`, MOST_MESSAGES)
  if (!backend.limits.allows(unusedFrom(from), UNUSED, 1, DAY)) refuse('今天获取的验证码太多了，请明天再试')
  const { code } = codeTo(backend, phone, from)
  const isSent = Boolean(backend.settings.sms)
  const isSample = isSampleTown(store)
  return { simulated_code: !isSent && isSample ? code : undefined, operator_tells: !isSent && !isSample }
}

/** Sends it, where there is a service for that. */
export function codeTo(backend: Backend, phone: string, from = '') {
  const { store, limits, settings: { sms } } = backend
  store.remove(smsCodes, lt(smsCodes.at, new Date(Date.now() - HOUR).toISOString()))
  const last = store.first(smsCodes, { phone }, '-id')
  const made = last && store.first(smsCodes, { phone, code: last.code }, 'id')
  // The same goes out again while it holds: a stranger who asks, too, makes nobody's code void.
  const known = made && !isOver(backend, made) ? made.code : undefined
  const sent = store.add(smsCodes, { phone, from, code: known ?? String(randomInt(1e6)).padStart(6, '0') })
  // However many strangers ask, whoever holds the phone gets each new one; one that came often enough is there already.
  if (sms && (limits.allows(`codes to ${phone}`, MOST_MESSAGES) || !known)) store.afterwards(() => void sendSms(sms, phone, sent.code))
  return sent
}

export interface PhoneProof { phone?: string; code?: string }

/** The number whose code the call brings: good once, for a while. Each wrong try counts, also one that a refusal takes back. */
export function provenPhone(call: Call<PhoneProof>): string {
  const { store, backend, backend: { limits } } = call
  const phone = phoneIn(call)
  const { code } = store.first(smsCodes, { phone }, '-id') ?? refuse(VOID)
  const ofAll = `tries of ${code} for ${phone}`
  const counted = limits.allows(ofAll, MOST_TRIES, 1, goodFor(backend)) ? ofAll : `${ofAll} from ${call.sender}`
  if (counted !== ofAll) limits.count(counted, 1, goodFor(backend))
  useCode(backend, phone, call.text('code'))
  limits.takeBack(counted)
  return phone
}

export const isOver = (backend: Backend, { at }: { at: string }) => Date.now() - Date.parse(at) > goodFor(backend)

/** Any that came to the phone and still holds. */
export function useCode(backend: Backend, phone: string, code: string) {
  const { store, limits } = backend
  const sent = store.all(smsCodes, { phone })
  const holding = sent.filter(one => !isOver(backend, one))
  if (!holding.length) refuse(VOID)
  if (!holding.some(one => one.code === code)) refuse('验证码错误')
  store.afterwards(() => { for (const { from } of sent) limits.takeBack(unusedFrom(from)) })
  store.remove(smsCodes, { phone })
}

/**
 * Whose account a proven number leads to. It may have changed hands since it was last proven, long ago: then its owner says whose account that is.
 * Sooner it is the same person, whatever they say: newcomers get gifts.
 */
export function holderOf(call: Call<{ is_mine?: Switch }>, phone: string): Member | undefined {
  const { store } = call
  const holder = store.first(members, { phone })
  if (!holder) return undefined
  const isMine = Date.now() - Date.parse(holder.phoneAt ?? holder.createdAt) < GIVEN_ANEW || call.flag('is_mine')
  if (isMine === undefined) refuse('这个手机号已有账号', 1, { held_by: holder.nickname })
  if (isMine) return holder
  bindPhone(store, holder.id, undefined)
  renewPhone(store, holder.id, phone, undefined)
}
