/** What an offer leaves of the price: "充100送20", "满30减5", "买十送一还是九折". */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'

const N = `(${NUMBER})`

/** What the customer still pays of the full price, from 0 to 1. */
const kinds: [said: string, rate: (...numbers: number[]) => number][] = [
  [`[充存储]值?${N}[元块]?[，, ]?(?:就|再)?[送赠]${N}`, (paid, extra) => paid / (paid + extra)],
  [`满?${N}[元块]?[，, ]?(?:就|立)?减${N}`, (least, off) => (least - off) / least],
  [`买${N}[杯份件个]?[送赠]${N}`, (bought, extra) => bought / (bought + extra)],
  ['第(?:二|2)[杯份件个]?半价', () => 0.75],
  [`${N}折`, rate => rate > 10 ? rate / 100 : rate / 10],
]

const offersIn = (words: string) => kinds
  .flatMap(([said, rate]) => Array.from(words.matchAll(new RegExp(said, 'g')), ([called, ...numbers]) => ({ called, rate: rate(...numbers.map(numberOf)) })))
  .filter(({ rate }) => rate > 0 && rate < 1)
  .sort((a, b) => b.rate - a.rate)

const USUAL = '一般送一成到两成：充500送50等于打9.1折，送100等于打8.3折。刚开始先送一成，办的人少再加。别的数目告诉我就能算，比如“满30减5等于几折”。'

/** How much they give away; of several, which one gives least. */
export function judgeOffer({ words }: Question): string {
  const [best, ...others] = offersIn(words)
  if (!best) return USUAL
  const told = [best, ...others].map(({ called, rate }) => `${called}等于打${Math.round(rate * 100) / 10}折`).join('，')
  if (others.length) return `${best.called}划算，你让得少：${told}。`
  const verdict = best.rate >= 0.8 ? '可以，让得不多' : '让得有点多，只发给好久没来的人'
  return `${verdict}：${told}。材料成本不到售价的${Math.round(best.rate * 100)}%就不亏。`
}

/** "第二杯半价和满30减5哪个划算" */
export const chooseOffer = (asked: Question): string | undefined => offersIn(asked.words).length > 1 && /还是|哪|比|划/.test(asked.words) ? judgeOffer(asked) : undefined
