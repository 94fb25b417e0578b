/** How many of something a sentence wants: "五斤冰糖橙", "拿铁两杯", "两个五斤的". */
import { peopleIn } from '../../../tools/hearing/conditions'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { usually } from '../../../tools/hearing/words'
import { UNIT } from './units'

const BEFORE = new RegExp(`(${NUMBER})(${UNIT}|块)的?$`)
const AFTER = new RegExp(`^[来要买点拿订]?(${NUMBER})(${UNIT})(?!人|钱|小时|钟头|月|星期)`)
/** "两只十五斤的狗一起洗澡" */
const ANIMALS = new RegExp(`(${NUMBER})([只台])`)
/** "两个五斤的" */
const OF_SIZE = new RegExp(`(${NUMBER})[个份袋箱包盒只条]${NUMBER}${UNIT}的?$`)
const OF_EACH = new RegExp(`各[来要买点拿]?(${NUMBER})${UNIT}`)
const EACH = new RegExp(`(?:一人|每人|每个人|各)[^ ]{0,2}${NUMBER}${UNIT}的?$`)

const MEASURED = new RegExp(`${NUMBER}(?=${UNIT})`, 'g')
/** Sizes are written in figures and said in words: 八寸. */
export const inFigures = (text: string) => usually(text).replace(MEASURED, said => String(numberOf(said)))

export interface Count { count: number; unit?: string }

/** "面窝和豆浆各来两份" */
export const eachIn = (text: string): number | undefined => OF_EACH.test(text) ? numberOf(OF_EACH.exec(text)![1]) : undefined

/** The number before one of their words for it, or after all of them. */
export function countOf(text: string, said: Set<number>): Count {
  const begins = [...said].filter(at => !said.has(at - 1)).map(at => text.slice(0, at))
  const packs = begins.map(before => OF_SIZE.exec(before)?.[1]).find(Boolean)
  if (packs) return { count: numberOf(packs) }
  const clause = / ?[^ 加再]*$/.exec(text.slice(0, Math.min(...said)))![0]
  const [, count, unit] = begins.map(before => BEFORE.exec(before)).find(Boolean) ?? AFTER.exec(text.slice(Math.max(...said) + 1)) ?? ANIMALS.exec(clause) ?? []
  const people = begins.some(before => EACH.test(before)) ? peopleIn(text) ?? 1 : 1
  return { count: (count ? numberOf(count) : 1) * people, unit }
}
