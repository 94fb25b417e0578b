/** For whom or what something is made: "10公斤以内", "10到30公斤", "5到10岁", "五岁起", "四到五人份". */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'

export interface Size { number: number; unit: string }

const UNITS: Record<string, [unit: string, factor: number]> = { 公斤: ['公斤', 1], 千克: ['公斤', 1], 斤: ['公斤', 0.5], 岁: ['岁', 1], 人: ['人', 1], 口人: ['人', 1], 个人: ['人', 1], 位: ['人', 1], 平: ['平', 1], 平米: ['平', 1] }
const SAID = new RegExp(`(${NUMBER})(公斤|千克|斤|岁|口人|个人|人|位|平米|平)`, 'g')

/** How heavy, how old or how many they are. */
export const sizesIn = (text: string): Size[] => Array.from(text.matchAll(SAID), ([, number, said]) => ({ number: numberOf(number) * UNITS[said][1], unit: UNITS[said][0] }))

const RANGE = new RegExp(`(?:(${NUMBER})(?:到|至|-))?(${NUMBER})(公斤|斤|岁|人|平米|平)(以内|以下|起|以上)?`, 'g')

/** Nothing where a text says nothing of that measure. */
export function fits(text: string, { number, unit }: Size): boolean | undefined {
  const ranges = [...text.matchAll(RANGE)].filter(([, , , said]) => UNITS[said][0] === unit)
  if (!ranges.length) return undefined
  return ranges.some(([, from, to, said, end]) => {
    const [least, most] = [from, to].map(part => part ? numberOf(part) * UNITS[said][1] : undefined)
    if (least !== undefined) return number >= least && number <= most!
    return end === '起' || end === '以上' ? number >= most! : end ? number <= most! : number === most
  })
}
