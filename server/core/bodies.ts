/** What phones send is held in memory while it is read and answered. Where that gets too much, whoever sends most makes room: it may be a stranger who never ends. */
import { Refusal, refuse } from './call'
import { ownTurn, sender } from './turns'

const MEGABYTE = 1024 * 1024
const BIGGEST = 20 * MEGABYTE
/** From everybody, and from one sender. */
const MOST = 120 * MEGABYTE
const MOST_OF_ONE = 60 * MEGABYTE
/** A login or an order always passes. */
const SMALL = 16 * 1024

const tooMany = () => new Refusal('现在上传的人太多，请稍后再试', 429)

interface Body { who: string; size: number; reader: ReadableStreamDefaultReader<Uint8Array> }

export class Bodies {
  #held = new Map<string, number>()
  #all = 0
  #coming = new Set<Body>()

  /** Held as long as `work` takes. */
  async holding<Result>(stream: ReadableStream<Uint8Array>, announced: number, work: (body: Buffer<ArrayBuffer>) => Promise<Result>): Promise<Result> {
    const body = { who: sender(), size: 0, reader: stream.getReader() }
    this.#coming.add(body)
    try {
      const whole = await this.#read(body).finally(() => this.#coming.delete(body))
      // Of a phone that left while it waited nothing may have stayed, and a form without fields switches things off.
      if (whole.length < announced) refuse('内容没有传完', 400)
      await ownTurn()
      return await work(whole)
    } finally {
      this.#hold(body.who, -body.size)
    }
  }

  async #read(body: Body): Promise<Buffer<ArrayBuffer>> {
    const pieces: Uint8Array[] = []
    for (;;) {
      // Who leaves in the middle hears nothing of it.
      const { done, value } = await body.reader.read().catch(() => refuse('内容没有传完', 400))
      if (!this.#coming.has(body)) throw tooMany()
      if (done) return Buffer.concat(pieces)
      pieces.push(value)
      body.size += value.length
      this.#hold(body.who, value.length)
      if (body.size > BIGGEST) refuse('内容过大', 413)
      if (body.size <= SMALL) continue
      if (this.#held.get(body.who)! > MOST_OF_ONE) throw tooMany()
      if (this.#all > MOST) this.#makeRoom()
    }
  }

  #hold(who: string, size: number) {
    this.#all += size
    const sum = (this.#held.get(who) ?? 0) + size
    if (sum) this.#held.set(who, sum)
    else this.#held.delete(who)
  }

  /** Of those that still come, the first of whoever holds most. */
  #makeRoom() {
    const [first] = [...this.#coming].sort((one, other) => (this.#held.get(other.who) ?? 0) - (this.#held.get(one.who) ?? 0))
    this.#coming.delete(first)
    void first.reader.cancel()
  }
}
