/** Whoever sends a thousand calls waits for them alone: between two of them everybody else is answered. */
import { AsyncLocalStorage } from 'node:async_hooks'

const senders = new AsyncLocalStorage<string>()

/** Lets one in at a time, each sender once in turn, and gives what they call when they have done. */
export function turnstile(): () => Promise<() => void> {
  const lines = new Map<string, (() => void)[]>()
  let isFree = true

  function letNext() {
    const [next] = lines
    isFree = !next
    if (!next) return
    const [sender, line] = next
    lines.delete(sender)
    line.shift()!()
    if (line.length) lines.set(sender, line)
  }

  return () => new Promise(resolve => {
    const sender = senders.getStore() ?? ''
    const line = lines.get(sender) ?? []
    line.push(() => resolve(letNext))
    lines.set(sender, line)
    if (isFree) letNext()
  })
}

const enter = turnstile()

/** What takes long to work out asks for another turn now and then. */
export async function ownTurn() {
  setImmediate(await enter())
}

/** Whatever this leads to waits in the line of its sender. */
export const inLineOf = <Result>(sender: string, work: () => Promise<Result>): Promise<Result> => senders.run(sender, async () => {
  await ownTurn()
  return work()
})
