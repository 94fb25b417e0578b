/** The phone's own sheet, by which something leaves for another app. */
import { openPanel } from './dialogs'
import type { ShareContent } from './page'
import { ownOrigin } from './system'

/** A page's address for other apps and for codes on paper. */
export const webLink = (path: string) => `${ownOrigin()}/#${path}`

/** Passes a page on by its link. False when the user gave up. */
export const openShareMenu = async (content: ShareContent): Promise<boolean> =>
  await openSheet({ title: content.title, text: content.summary, url: webLink(content.path) }) ?? offerLink(content)

/** Shows a page's link, to copy; `why` tells what that is for. False when it was closed without that. */
export const offerLink = async (content: ShareContent, why = '转发'): Promise<boolean> =>
  await openPanel<boolean>(() => import('./panels/SharePanel.vue'), { why, title: content.title, summary: content.summary, link: webLink(content.path), imageUrl: content.imageUrl }) ?? false

/** True once another app has it, false when the user gave up; nothing where the browser can't do it. */
export async function openSheet(content: ShareData): Promise<boolean | undefined> {
  if (!navigator.canShare?.(content)) return undefined
  try {
    await navigator.share(content)
    return true
  } catch (error) {
    return error instanceof DOMException && error.name === 'AbortError' ? false : undefined
  }
}
