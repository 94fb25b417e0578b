/** What a merchant might do. Most of it stands with the questions, with figures from the shop's records in braces; here is what must be judged first. */
import type { Abilities } from '../ability'
import { tellFigures } from '../figures'
import { asWritten, FIGURES, fixed, says } from '../fixed'
import type { Question } from '../question'
import { copy } from '../writing'
import { complaints } from './complaint'
import { adviseAll } from './first-steps'
import { adviseOnOffer, adviseOnPrice } from './price'

/** "下午两点到五点没什么人" may be no quieter than the rest: the records come first. */
function fillQuietHours(asked: Question): string {
  const quiet = asked.said.hours?.name ?? /下午|上午|早上|中午|晚上|周[一二三四五]|工作日|白天|平时/.exec(asked.words)?.[0]
  const found = tellFigures(asked.instead(quiet ? `近30天${quiet}收款占几成` : '几点收得最少')).text
  return `${found}可以做一份只在${quiet ?? '这时候'}卖的小套餐，或者发一张写明那时用的小额券，把人引过来。`
}

export const advice = {
  ...asWritten('attract', 'rivals', 'clearance', 'campaign', 'worth', 'reckon', 'breakEven', 'quote', 'askedByClients'),
  advice: says({ 怎么把生意做起来: adviseAll, ...fixed.written('advice', ...FIGURES) }),
  offerSums: says({ 充100送20划算吗: adviseOnOffer }),
  price: says({ 要不要涨价: adviseOnPrice, ...fixed.written('price') }),
  quietHours: says({ 下午没人怎么办: fillQuietHours }),
  ...complaints, ...copy,
} satisfies Abilities
