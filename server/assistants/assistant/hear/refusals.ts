/** What they want none of, in their own word for it: 奶 in "不带奶的", 热干面 in "不是热干面的面". */
import { literally } from '../../../../src/shared/literally'

const REFUSED = /(?:不(?:含|带|放|加|沾|吃|喝|是|要|想吃)|(?<!有)没有|没得|除了|除开|[莫别][放加要]|不(?=[辣咸])|(?<=[有要找 ])无)([^ 的吗么不没有能]{1,6}?)(?=的|$| |还|以外|之外)/g

export const refusalsIn = (text: string): string[] => Array.from(text.matchAll(REFUSED), ([, thing]) => thing)
export const withoutRefusals = (text: string): string => text.replace(REFUSED, ' ')

interface Made { name: string; category: string; description: string; tastes: string[] }

/** It is made of that, or called so; what one can have without it is fine: 不辣. */
export function isMadeOf({ name, category, description, tastes }: Made, thing: string): boolean {
  const isFree = [...tastes, description].some(text => new RegExp(`(?:不含?|没有|[无零0]|不[^，。]{0,2}加)${literally(thing)}`).test(text))
  const words = thing === '奶' ? ['奶', '乳'] : [thing]
  // Sugar is in whatever doesn't say otherwise. A single sign in a description may mean anything.
  const told = thing.length > 1 || thing === '奶' ? `${name},${category},${description}` : `${name},${category}`
  return !isFree && (thing === '糖' || words.some(word => told.includes(word)))
}
