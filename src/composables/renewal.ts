import { hasInjectionContext, inject, onScopeDispose } from 'vue'
import { NETWORK_RETURNED } from '@/platform/app'
import { on } from '@/platform/events'
import { topPage } from '@/platform/navigation'
import { onShow, pageKey, pageListener } from '@/platform/page'
import { allWritten, changesSoFar, noteChange, watchChanges } from '@/utils/api/changes'
import { useLatest } from './latest'

/** Asks whenever the page shows, the first time too, for what others do; a function says each time whether it may. */
export type Fresh = boolean | (() => boolean)

/**
 * One's own work may not look undone: whoever comes back to a page after a change sees what is true now,
 * and so does whoever changed something while the answer was on its way.
 * Lists and records do it by themselves; whatever else a page goes on showing is loaded by `useRenewed` in place of `useLatest`.
 */
export function useRenewed<Args extends unknown[], Result>(
  load: (...args: Args) => Promise<Result>, take: (result: Result, ...args: Args) => void, onFailure?: (error: unknown) => void, fresh?: Fresh,
) {
  let wanted = [] as unknown[] as Args
  let isAgain = false
  let isClosed = false
  onScopeDispose(() => { isClosed = true })
  const latest = useLatest(async (...args: Args) => {
    wanted = args
    noteAsked()
    const isOvertaken = watchChanges()
    const result = await load(...args)
    return { result, isOld: isOvertaken() }
  }, ({ result, isOld }, ...args: Args) => {
    take(result, ...args)
    if (isOld && !isAgain) void askAgain()
  }, onFailure)
  const noteAsked = useRenewal(() => latest.run(...wanted), fresh)

  /** Once: a load may write something itself. */
  async function askAgain() {
    const mine = wanted
    await allWritten()
    if (isClosed || mine !== wanted) return
    isAgain = true
    await latest.run(...wanted)
    isAgain = false
  }
  return latest
}

// What was asked for without it may have failed, and has missed what others did. It is heard here before any page hears it.
on(NETWORK_RETURNED, noteChange)
// Whoever has logged in meanwhile sees what is theirs.
on('identity-changed', noteChange)

/** Loads again when the page, or the network, comes back after a change. The function that it gives notes each load; what was never loaded stays so. */
export function useRenewal(renew: () => Promise<void>, fresh: Fresh = false): () => void {
  /** When it was asked for. */
  let asked: number | undefined

  async function show() {
    if (typeof fresh === 'function' ? fresh() : fresh) void renew()
    await allWritten()
    if (asked !== undefined && asked !== changesSoFar()) void renew()
  }
  // What stands on no page is never left.
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  if (page) {
    onShow(show)
    pageListener(NETWORK_RETURNED, () => { if (page === topPage()) void show() })
  }
  if (page?.hasShown) queueMicrotask(show)
  return () => { asked = changesSoFar() }
}
