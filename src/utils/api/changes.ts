/** Counts what may have changed what pages show: what this phone has written, and what it was told by push. */
let changes = 0
const underWay = new Set<Promise<unknown>>()

/** What the app reports by itself, and what it only asks for by POST. One that is missing here costs calls, nothing else. */
const onlyAsks = /^\/api\/(behavior|chat-suggestion|recommend-engine|ai-business|ocr)\/|^\/api\/(ai-product\/(list|booking-service-list)|card\/member-history|member\/search-code|auth\/(consent|location)$)/

export const changesSoFar = () => changes
export const noteChange = () => { changes++ }

/** A change whose answer was lost may have been made all the same. */
export async function noteWrite<Answer>(path: string, write: Promise<Answer>): Promise<Answer> {
  if (onlyAsks.test(path)) return write
  underWay.add(write)
  try {
    return await write
  } finally {
    underWay.delete(write)
    noteChange()
  }
}

/** Waits for the changes that are on their way, as after a tap and a quick step back. */
export const allWritten = () => Promise.allSettled(underWay)

/** Begins with a question; what it gives tells later whether a change has overtaken the answer, which may be of the time before it. */
export function watchChanges(): () => boolean {
  const before = changes
  return () => before !== changes || underWay.size > 0
}
