/** Numbers that prove themselves: one wrong digit is always noticed. */

const sum = (text: string, valueOf: (letter: string, at: number) => number) => [...text].reduce((total, letter, at) => total + valueOf(letter, at), 0)

export const isIdNumber = (text: string) => /^\d{6}(19|20)\d\d(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dX]$/.test(text)
  && '10X98765432'[sum(text.slice(0, 17), (digit, at) => Number(digit) * 2 ** (17 - at)) % 11] === text[17]

const CREDIT_LETTERS = '0123456789ABCDEFGHJKLMNPQRTUWXY'
/** A company's or a shop's, on its licence. */
export const isCreditCode = (text: string) => /^[0-9A-HJ-NPQRTUWXY]{18}$/.test(text)
  && sum(text, (letter, at) => CREDIT_LETTERS.indexOf(letter) * (at < 17 ? 3 ** at % 31 : 1)) % 31 === 0

export const isCardNumber = (text: string) => /^[3-6]\d{15,18}$/.test(text) && !isIdNumber(text)
  && sum([...text].reverse().join(''), (digit, at) => at % 2 ? [0, 2, 4, 6, 8, 1, 3, 5, 7, 9][Number(digit)] : Number(digit)) % 10 === 0
