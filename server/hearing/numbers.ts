/** Numbers as people write them. */
const DIGITS = '零一二三四五六七八九'

/** One in a pattern: 12, 三, 二十三. */
export const NUMBER = '\\d+|[一二两三四五六七八九十百]+'

/** Reads 12, 三, 二十三 and 两百五; 五六十 is at most 60. */
export function numberOf(text: string): number {
  if (/^\d/.test(text)) return Number.parseInt(text)
  const digit = (word = '', none: number) => word ? DIGITS.indexOf(word.at(-1)!.replace('两', '二')) : none
  const [hundreds, below] = text.includes('百') ? text.split('百') : ['', text]
  const [tens, ones] = below.includes('十') ? below.split('十') : ['', below]
  // 两百五 is 250.
  const isShort = text.includes('百') && below.length === 1
  return (text.includes('百') ? digit(hundreds, 1) * 100 : 0) + (below.includes('十') ? digit(tens, 1) * 10 : 0) + digit(ones, 0) * (isShort ? 10 : 1)
}
