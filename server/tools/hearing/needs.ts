/** What people need of a town, also what this one lacks. */
import type { CategoryId } from '../../catalog/shops/categories'
import { lessonsOf } from './lessons'
import { type NeedRow, needRows } from './need-rows'
import { Glossary, listed } from './words'

export interface Need {
  name: string
  /** As an answer calls it. */
  called: string
  /** What is done with it. What is bought shows products, everything else shops. */
  verb: keyof typeof needRows
  /** Words in the name, tags or menu of a shop. A need without them is content with everything in its categories. */
  found: string[]
  /** What else finds a shop that has it, and says nothing of what was meant. A single character counts where a name ends: 面 is in 牛肉面, and not in 面包. */
  goods: string[]
  categories?: CategoryId[]
  /** Words in what neighbours offer each other. */
  neighbours: string[]
  /** What else it is called without naming any single thing; work that has no such words may be called anything. */
  any: string[]
  /** Where to look while the town has none. */
  instead?: string
  /** What comes closest while the town has none. */
  kin?: string
}

export type NeedName = { [Verb in Need['verb']]: keyof typeof needRows[Verb] }[Need['verb']]

/** 收废品 is work, and who does it 收废品的. */
const BY_WORK = /^[修收送灭补装租刻改算纹].*(?<!店)$/

function needFrom(verb: Need['verb'], name: string, row: NeedRow): Need {
  const { called = BY_WORK.test(name) ? `${name}的` : name, categories, instead, kin } = row
  const [found, goods, neighbours, any] = [row.found, row.goods, row.neighbours, row.any].map((words = '') => listed(words))
  return { name, called, verb, found, goods, neighbours, any, categories, instead, kin }
}

export const needs = new Map(Object.entries<Record<string, NeedRow>>(needRows).flatMap(([verb, named]) =>
  Object.entries(named).map(([name, row]): [string, Need] => [name, needFrom(verb as Need['verb'], name, row)])))

/** Who types no more than that names the thing. */
const SHORT = 4

let known: Glossary<Need> | undefined

/** What somebody needs who says a word: 枇杷 is 水果. */
export const vocabulary = (): Glossary<Need> => known ??= new Glossary(lessonsOf('residents').flatMap(({ wish, words, questions }) => {
  const need = needs.get(wish)
  return need ? [[need, [...words, ...questions.filter(({ length }) => length <= SHORT), ...need.any, need.name]] as const] : []
}))

export const needOf = (word: string): Need | undefined => vocabulary().get(word)

/** What any word for a shop is made of. */
const OF_SHOPS = '店铺馆摊家子'

/** 早点摊 and 水果篮 are 早餐 and 水果 in other words, 虾饺 is a thing of its own. What is only described, such as 辣的, has no such things. */
export function isParticular({ name, found, any }: Need, said: string): boolean {
  const known = [name, ...found, ...any]
  if (!found.length || name.endsWith('的') || known.some(word => word.length > 1 && said.includes(word))) return false
  return Array.from(said).some(sign => !known.join('').includes(sign) && !OF_SHOPS.includes(sign))
}

const BROAD = new Set(['好吃的', '家常菜', '喝的', '礼物', '出去玩', '好店', '好物', '上门师傅'])
/** Stands in what anybody may say: "外卖", "东西". */
export const isBroad = ({ name }: Pick<Need, 'name'>): boolean => BROAD.has(name)

/** What anybody calls it, whatever a shop of the kind sells: 面馆. */
export const plainWords = ({ name, found, any }: Need): string[] => found.length && !isBroad({ name }) ? [name, ...any].filter(word => word.length > 1) : []

/** Work that somebody does: 磨刀, 洗羽绒服. */
export const isWork = (said: string): boolean => /^[洗修补换配学刻租办装化剪染剃磨考寄打拍做通擦刮]./.test(said)

/** One eats it, drinks it or buys it. */
export const isThing = (word: string): boolean => !['找', undefined].includes(needOf(word)?.verb)
