const digits = '零一二三四五六七八九'
const steps: Record<string, number> = { 十: 10, 百: 100, 千: 1000 }

/** 38, 3.5, 三十八, 一百二 (120), 一百零二, 两万五. */
export const NUMBER = '(?:\\d+(?:\\.\\d+)?|[零一二两三四五六七八九十百千万]+)'

export function numberOf(words: string): number {
  if (/\d/.test(words)) return Number(words)
  let [sum, digit, step] = [0, 0, 1]
  for (const sign of words.replaceAll('两', '二')) {
    if (sign === '零') step = 1
    else if (digits.includes(sign)) digit = digits.indexOf(sign)
    else {
      step = steps[sign] ?? 10_000
      sum = sign === '万' ? (sum + digit) * step : sum + (digit || 1) * step
      digit = 0
    }
  }
  // What is said after a hundred without its own step counts tens.
  return sum + digit * Math.max(1, step / 10)
}
