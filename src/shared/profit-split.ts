import { typedNumber } from './format'

/** How an amount that earns income is divided between the operator, its partner and the partner's employee. */
export interface ProfitSplit {
  breakdown: { vat: number; surcharge: number; paymentFee: number }
  totalDeduct: number
  netIncome: number
  platformShare: number
  partnerShare: number
  /** Absent where no employee gets anything. */
  employee: { rate: number; amount: number } | null
  finalPartnerShare: number
  /** The partner's own part of the amount, in percent with two decimals. */
  rate: string
}

/** Stands by every sum that somebody tries out: of what a shop takes in, only the operator's fee is shared. */
export const SHARED_AMOUNT = '按平台收取的套餐费或佣金计算，不是商户的营业额'

/** All in yuan; nothing is rounded on the way, only where it is shown or booked. `rate` is the employee's share of the partner's half, 0.3 for 30 %. */
export function splitProfit(amount: number, rate = 0): ProfitSplit {
  const vat = amount * 0.01
  const surcharge = vat * 0.12
  const paymentFee = amount * 0.01
  const totalDeduct = vat + surcharge + paymentFee
  const netIncome = amount - totalDeduct
  const partnerShare = netIncome * 0.5
  const ofEmployee = partnerShare * rate
  const finalPartnerShare = partnerShare - ofEmployee
  return {
    breakdown: { vat, surcharge, paymentFee }, totalDeduct, netIncome, platformShare: netIncome * 0.5, partnerShare,
    employee: ofEmployee > 0 ? { rate, amount: ofEmployee } : null,
    finalPartnerShare,
    rate: (finalPartnerShare / amount * 100).toFixed(2),
  }
}

/** 0.125 → "12.5". */
export const rateText = (rate = 0) => (rate * 100).toFixed(1)

/** 0.125 → 12.5, whatever a machine makes of the fraction. */
export const percentOf = (rate = 0) => Number((rate * 100).toFixed(4))

/** What somebody typed as a share, in percent; nothing for anything that isn't one. */
export function readPercent(typed: string): number | undefined {
  const percent = typedNumber(typed)
  return percent >= 0 && percent <= 100 ? percent : undefined
}
