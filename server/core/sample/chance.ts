/** Chance from a fixed seed: the sample town looks alive, and the same each time. */
export class Chance {
  constructor(private seed: number) {}

  /** From 0 up to 1. */
  next = (): number => {
    this.seed = this.seed + 0x6D2B79F5 | 0
    let mixed = Math.imul(this.seed ^ this.seed >>> 15, 1 | this.seed)
    mixed = mixed + Math.imul(mixed ^ mixed >>> 7, 61 | mixed) ^ mixed
    return ((mixed ^ mixed >>> 14) >>> 0) / 4294967296
  }

  happens(share: number): boolean {
    return this.next() < share
  }

  between(least: number, most: number): number {
    return least + Math.floor(this.next() * (most - least + 1))
  }

  /** The first are chosen more often than the last, as a shop's regulars come more often. */
  oneOf<Item>(items: Item[], favour = 1): Item {
    return items[Math.floor(this.next() ** favour * items.length)]
  }
}
