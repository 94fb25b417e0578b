/** Fetches the pages that the one on top leads to, once it has come to rest: they open at the tap, on a slow line too. */
import ways from 'virtual:ways'
import type { PageLoader } from '@/platform/navigation'
import { savesData, whenIdle } from '@/platform/system'

const RESTS_AFTER = 1000
const fetched = new Set<string>()
let waiting: ReturnType<typeof setTimeout> | undefined

export function prefetchFrom(route: string, loaders: Record<string, PageLoader>) {
  clearTimeout(waiting)
  if (savesData()) return
  waiting = setTimeout(async () => {
    try {
      for (const next of ways[route] ?? []) {
        if (fetched.has(next)) continue
        await whenIdle()
        await loaders[next]?.()
        fetched.add(next)
      }
    } catch {
      // It comes when it is opened, or says then why it doesn't.
    }
  }, RESTS_AFTER)
}
