/** Fetches the pages that the one on top leads to, once it has come to rest: they open at the tap, on a slow line too. */
import { opening, type PageLoader, topPage } from '@/platform/navigation'
import { savesData, whenIdle } from '@/platform/system'

const RESTS_AFTER = 1000
/** On a slow line most of the time goes by between asking and getting. */
const AT_ONCE = 4
const fetched = new Set<string>()
let waiting: ReturnType<typeof setTimeout> | undefined

export function prefetchFrom(route: string, loaders: Record<string, PageLoader>) {
  clearTimeout(waiting)
  // A page that can't be fetched now comes when it is opened, or says then why it doesn't.
  if (!savesData()) waiting = setTimeout(() => void fetchWaysOf(route, loaders).catch(() => {}), RESTS_AFTER)
}

async function fetchWaysOf(route: string, loaders: Record<string, PageLoader>) {
  const { default: ways } = await import('virtual:ways')
  const missing = (ways[route] ?? []).filter(next => !fetched.has(next))
  while (missing.length) {
    await whenIdle()
    // The page that somebody opens has the line for itself.
    await opening.value?.done
    if (topPage()?.route !== route) return
    await Promise.all(missing.splice(0, AT_ONCE).map(async next => {
      await loaders[next]?.()
      fetched.add(next)
    }))
  }
}
