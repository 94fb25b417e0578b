import { openPanel } from './dialogs'
import type { ShareContent } from './page'
import { ownOrigin } from './system'

/** The phone's share menu: shows what is passed on, and copies its link; `why` tells what that is for. False when it was closed without that. */
export const openShareMenu = async ({ title, summary, path, imageUrl }: ShareContent, why = '转发'): Promise<boolean> =>
  await openPanel<boolean>(() => import('./panels/SharePanel.vue'), { why, title, summary, link: `${ownOrigin()}/#${path}`, imageUrl }) ?? false
