/** Sums that somebody would do in his head: two numbers, or one sum parted among some. */
import { NUMBER, numberOf } from '../hearing/numbers'

const AMOUNT = `(\\d+(?:\\.\\d+)?|${NUMBER})`
const signs: [said: string, sign: string, reckon: (a: number, b: number) => number][] = [
  ['加上?|\\+', '+', (a, b) => a + b], ['减去?|-', '-', (a, b) => a - b], ['乘以?|[×*x]', '×', (a, b) => a * b], ['除以|÷|/', '÷', (a, b) => a / b],
]
const formulas = signs.map(([said, sign, reckon]) => ({ form: new RegExp(`(?<!之|点)${AMOUNT} ?(?:${said}) ?${AMOUNT}(?!分之)`), sign, reckon }))
const PARTED = new RegExp(`${AMOUNT}个?人(?:平摊|平分|aa|分摊)[^\\d一二两三四五六七八九]*${AMOUNT}`)

const valueOf = (text: string) => /^\d/.test(text) ? Number(text) : numberOf(text)
const rounded = (value: number) => Math.round(value * 100) / 100

export function reckon(question: string): string | undefined {
  // "一共" counts nothing.
  const text = question.toLowerCase().replace(/一[共起下]/g, '')
  // Thousands and halves in words it doesn't read.
  if (/[千万亿半]|分之/.test(text)) return undefined
  const [, people, sum] = PARTED.exec(text) ?? []
  if (people && valueOf(people)) return `${valueOf(sum)}元${valueOf(people)}个人分，每人${rounded(valueOf(sum) / valueOf(people))}元。`
  for (const { form, sign, reckon } of formulas) {
    const [, a, b] = form.exec(text) ?? []
    if (a && (sign !== '÷' || valueOf(b))) return `${valueOf(a)}${sign}${valueOf(b)}=${rounded(reckon(valueOf(a), valueOf(b)))}`
  }
  return undefined
}
