/** How an amount in yuan is read aloud: word by word, each word with a clip of its own. */
export const words = {
  0: '零', 1: '一', 2: '二', 3: '三', 4: '四', 5: '五', 6: '六', 7: '七', 8: '八', 9: '九',
  ten: '十', hundred: '百', thousand: '千', ten_thousand: '万', dot: '点', yuan: '元',
} as const

type AmountToken = `${keyof typeof words}`
export const amountTokens = Object.keys(words) as AmountToken[]

const digit = (n: number) => String(n) as AmountToken
const units: [size: number, name: AmountToken][] = [[10000, 'ten_thousand'], [1000, 'thousand'], [100, 'hundred']]

/** 1015.5 is 1 thousand 0 ten 5 dot 5 yuan. */
export function amountToVoiceTokens(amount: number): AmountToken[] {
  const [whole, fraction = ''] = String(Math.round(amount * 100) / 100).split('.')
  return [...readWhole(Number(whole)), ...fraction ? ['dot', ...fraction] as AmountToken[] : [], 'yuan']
}

function readWhole(n: number): AmountToken[] {
  const unit = units.find(([size]) => n >= size)
  if (!unit) return readBelowHundred(n)
  const [size, name] = unit
  const rest = n % size
  const gap = rest < size / 10 ? ['0' as const] : []
  return [...readWhole(Math.floor(n / size)), name, ...rest ? [...gap, ...readWhole(rest)] : []]
}

function readBelowHundred(n: number): AmountToken[] {
  const [tens, ones] = [Math.floor(n / 10), n % 10]
  if (!tens) return [digit(ones)]
  return [...tens > 1 ? [digit(tens)] : [], 'ten', ...ones ? [digit(ones)] : []]
}

/** The same reading as one text, with the turns that people use in a whole sentence. */
export function amountInWords(amount: number): string {
  return amountToVoiceTokens(amount).map(token => words[token]).join('').replaceAll('百十', '百一十').replace(/^二(?=[千万元])/, '两')
}

/** The whole amounts, in yuan, that are recorded in one piece. */
export const recordedAmounts = [
  ...Array.from({ length: 100 }, (_, i) => i + 1),
  ...Array.from({ length: 89 }, (_, i) => 110 + i * 10),
  1000, 1500, 2000, 2500, 3000, 4000, 5000, 6000, 7000, 8000, 9000, 10000,
]
