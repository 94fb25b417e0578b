/** Whoever asks a thousand things waits for them alone: between two of them everybody else is answered. */
import { AsyncLocalStorage } from 'node:async_hooks'
import { Refusal } from './call'

/** Each who waits takes memory. The guests of a festival may share one address, and all open the app at once. */
const LONGEST_LINE = 1000
/** Made once: where it is told, it is told a thousand times. */
const tooMany = new Refusal('现在使用的人较多，请稍后再试')

const senders = new AsyncLocalStorage<string>()

/** Whose request all this belongs to; nobody's, what the town does by itself. */
export const sender = () => senders.getStore() ?? ''

/** Lets one in at a time, each sender once in turn, and gives what they call when they have done. */
export function turnstile(): () => Promise<() => void> {
  const lines = new Map<string, (() => void)[]>()
  let isFree = true

  function letNext() {
    const [next] = lines
    isFree = !next
    if (!next) return
    const [who, line] = next
    lines.delete(who)
    line.shift()!()
    if (line.length) lines.set(who, line)
  }

  return () => new Promise(resolve => {
    const line = lines.get(sender()) ?? []
    if (line.length >= LONGEST_LINE) throw tooMany
    line.push(() => resolve(letNext))
    lines.set(sender(), line)
    if (isFree) letNext()
  })
}

const enter = turnstile()

/** What was waited for, or takes long to work out, goes on when it is its sender's turn again. */
export async function ownTurn() {
  setImmediate(await enter())
}

/** Whatever this leads to waits in the line of its sender. */
export const inLineOf = <Result>(who: string, work: () => Promise<Result>): Promise<Result> => senders.run(who, async () => {
  await ownTurn()
  return work()
})
