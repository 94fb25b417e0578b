/** How somebody put it. Names are compared with their words; nothing else is read in them once a search is understood. */
import type { Product } from '../../../catalog/products/tables'
import { isNoun, isTelling, plainly, wordsIn } from '../../../tools/hearing/words'

const SHORTEST = 2

/** Words of any question; that a name holds one of them means nothing. */
export const EVERYDAY = /什么|怎么|哪里|多少|附近|地方|适合|推荐|有没有|可以|今天|明天|现在|周末|晚上|早上|中午|下午|一下|小时|最近|朋友|老人|服务|体验|上门|社区|帖子/g

/** The longest piece of a text that one of these names holds. */
export function sharedWord(question: string, names: string[]): string | undefined {
  const text = question.replace(EVERYDAY, '\n')
  const all = names.join('\n')
  for (let length = Math.min(text.length, 12); length >= SHORTEST; length--) {
    for (let start = 0; start + length <= text.length; start++) {
      const piece = text.slice(start, start + length)
      if (!/[\n\s（）()]|^\d+$/.test(piece) && all.includes(piece)) return piece
    }
  }
  return undefined
}

/** How many pairs of characters of a name a text holds. */
export function likeness(text: string, name: string): number {
  const telling = text.replace(EVERYDAY, '\n')
  return Array.from(name, (_, index) => name.slice(index, index + 2)).filter(pair => pair.length === 2 && telling.includes(pair)).length
}

const EVERYDAY_SIGNS = '一节次理发带菜有是能要想去来到吃喝买卖找做用开点好店家钱送人大小多少会给看说下上'

const cores = new WeakMap<Product, string>()

/** A name in everyday words, without what it adds in brackets; a city has too many products to reckon it at each question. */
export function coreOf(product: Product): string {
  const core = cores.get(product) ?? plainly(product.name.replace(/[（(\s].*/, ''))
  cores.set(product, core)
  return core
}

export class Wording {
  readonly #text: string
  #signs?: string[]
  readonly #fits = new WeakMap<Product, number>()

  constructor(text: string) {
    this.#text = text
  }

  has(name: string): boolean {
    return this.#text.replaceAll(' ', '').includes(name)
  }

  /** How much of a name they said. */
  likeness(name: string): number {
    return likeness(this.#text, name)
  }

  /** The longest piece of what they said that one of these names holds. */
  shared(names: string[]): string | undefined {
    return sharedWord(this.#text, names)
  }

  /** How much of it a product's name holds, and half as much what is said of it: 烫头发 is nearest to 纹理烫. */
  fit(product: Product): number {
    const known = this.#fits.get(product) ?? this.#reckon(product)
    this.#fits.set(product, known)
    return known
  }

  #reckon(product: Product): number {
    this.#signs ??= wordsIn(this.#text).filter(word => isTelling(word) && !isNoun(word) || /^[狗猫]$/.test(word)).map(word => word[0]).filter(char => !EVERYDAY_SIGNS.includes(char))
    const core = coreOf(product)
    return 2 * (Math.max(this.likeness(core), this.likeness(product.category)) + this.#signs.filter(char => core.includes(char)).length) + this.likeness(product.description)
  }

  /** Both, when one goes on with the other. */
  after({ wording }: { wording: Wording }): Wording {
    return new Wording(`${wording.#text} ${this.#text}`)
  }
}
