/** Which products a sum may stand for. */
interface Priced { id: number; name: string; price: number; type?: number }
/** Two products at once have both ids in one text. */
interface Candidate { product_id: string; product_type?: number; name: string; price: number; confidence: number }
type Zone = 'safe' | 'ambiguous' | 'combo' | 'blind'

const MOST = 5

export class PriceMap {
  readonly #single = new Map<number, Priced[]>()
  readonly #pairs = new Map<number, Priced[][]>()

  constructor(products: Priced[]) {
    for (const product of products) this.#single.set(product.price, [...this.#single.get(product.price) ?? [], product])
    const one = [...this.#single.values()].map(([first]) => first)
    one.forEach((first, index) => {
      for (const second of one.slice(index)) {
        const sum = first.price + second.price
        if (!this.#single.has(sum)) this.#pairs.set(sum, [...this.#pairs.get(sum) ?? [], [first, second]])
      }
    })
  }

  /** Safe prices belong to one product, ambiguous ones to several, combined ones to two together, blind ones to none. */
  zoneOf(sum: number): Zone {
    const single = this.#single.get(sum)
    return single ? single.length === 1 ? 'safe' : 'ambiguous' : this.#pairs.has(sum) ? 'combo' : 'blind'
  }

  candidates(sum: number): Candidate[] {
    const found = this.#single.get(sum)?.map(product => [product]) ?? this.#pairs.get(sum) ?? []
    return found.slice(0, MOST).map(products => ({
      product_id: products.map(({ id }) => id).join('+'), product_type: products[0].type, name: products.map(({ name }) => name).join(' + '),
      price: sum / 100, confidence: Math.round(100 / found.length),
    }))
  }

  count(zone: 'safe' | 'ambiguous' | 'combo'): number {
    return [...zone === 'combo' ? this.#pairs.keys() : this.#single.keys()].filter(sum => this.zoneOf(sum) === zone).length
  }
}
