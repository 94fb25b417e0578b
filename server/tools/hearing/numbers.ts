/** Numbers as people say and write them. */
const DIGITS = '零一二三四五六七八九'
const steps: Record<string, number> = { 十: 10, 百: 100, 千: 1000, 万: 10_000 }

/** One in a pattern: 38, 3.5, 2万, 三十八, 一百二 (120), 一百零二, 两万五. */
export const NUMBER = '(?:\\d+(?:\\.\\d+)?[千万]?|[零一二两三四五六七八九十百千万]+)'

/** Reads one; 五六十 is at most 60. */
export function numberOf(text: string): number {
  if (/^\d/.test(text)) return Number.parseFloat(text) * (steps[text.at(-1)!] ?? 1)
  let [sum, digit, step] = [0, 0, 1]
  for (const sign of text.replaceAll('两', '二')) {
    if (sign === '零') step = 1
    else if (DIGITS.includes(sign)) digit = DIGITS.indexOf(sign)
    else {
      step = steps[sign] ?? 1
      sum = sign === '万' ? (sum + digit) * step : sum + (digit || 1) * step
      digit = 0
    }
  }
  // What is said after a hundred without its own step counts tens.
  return sum + digit * Math.max(1, step / 10)
}
