/** A campaign while it is typed in. Sums are compared in fen, so that a total which is just enough passes. */
import { dayText, typedNumber, yuanText } from '@/shared/format'

export interface CampaignForm {
  title: string
  amount_mode: 'fixed' | 'random'
  fixed_amount: string
  total_amount: string
  total_count: string
  /** Kilometres. */
  radius: number
  activity_start_date: string
  activity_start_time: string
  activity_end_date: string
  activity_end_time: string
}

export const MIN_AMOUNT = 0.1
export const MIN_COUNT = 10
export const MAX_COUNT = 1000
const A_WEEK = 604800000

export const emptyForm = (now = Date.now()): CampaignForm => ({
  title: '', amount_mode: 'fixed', fixed_amount: '', total_amount: '', total_count: '10', radius: 3,
  activity_start_date: dayText(now), activity_start_time: '08:00', activity_end_date: dayText(now + A_WEEK), activity_end_time: '22:00',
})

/** Undefined when it is no sum. */
export function fenOf(typed: string | number): number | undefined {
  const fen = Math.round(typedNumber(String(typed)) * 100)
  return Number.isFinite(fen) ? fen : undefined
}

export const countOf = ({ total_count }: Pick<CampaignForm, 'total_count'>) => Math.trunc(typedNumber(total_count)) || 0

export const frozenFen = (form: CampaignForm) =>
  form.amount_mode === 'fixed' ? (fenOf(form.fixed_amount) ?? 0) * countOf(form) : fenOf(form.total_amount) ?? 0

const limitsOf = (count: number, maxAmount: number) => ({ least: count * fenOf(MIN_AMOUNT)!, most: count * fenOf(maxAmount)! })

export const rangeOf = (count: number, maxAmount: number) => {
  const { least, most } = limitsOf(count, maxAmount)
  return { least: yuanText(least / 100), most: yuanText(most / 100) }
}

export function randomAmountError(form: CampaignForm, maxAmount: number): string {
  const total = fenOf(form.total_amount) ?? 0
  if (form.amount_mode !== 'random' || total <= 0) return ''
  const { least, most } = limitsOf(countOf(form), maxAmount)
  const range = rangeOf(countOf(form), maxAmount)
  if (total < least) return `总金额不足，每人至少需 ¥${MIN_AMOUNT}，最少需 ¥${range.least}`
  return total > most ? `总金额超出上限，每人最多 ¥${maxAmount}，最多 ¥${range.most}` : ''
}

/** What it still lacks, or nothing. `balance` is what is free in the wallet, in yuan; unknown, it covers nothing. */
export function missingIn(form: CampaignForm, maxAmount: number, balance: string | number | undefined): string {
  const frozen = frozenFen(form)
  const { least, most } = limitsOf(countOf(form), maxAmount)
  if (!form.title.trim()) return '请输入红包标题'
  if (countOf(form) < MIN_COUNT) return '请输入正确的红包数量'
  if (frozen < least || frozen > most) return `请输入正确的${form.amount_mode === 'fixed' ? '单个红包金额' : '红包总金额'}`
  return frozen > (fenOf(balance ?? 0) ?? 0) ? '余额不足，请先充值' : ''
}

export const bodyOf = (form: CampaignForm) => ({
  title: form.title.trim(),
  amount_mode: form.amount_mode,
  total_count: countOf(form),
  radius: form.radius * 1000,
  activity_start: `${form.activity_start_date} ${form.activity_start_time}:00`,
  activity_end: `${form.activity_end_date} ${form.activity_end_time}:00`,
  ...form.amount_mode === 'fixed' ? { discount_value: fenOf(form.fixed_amount)! / 100 } : { total_amount: fenOf(form.total_amount)! / 100 },
})
