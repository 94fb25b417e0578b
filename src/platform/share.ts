import { openPanel } from './dialogs'
import type { ShareContent } from './page'
import { ownOrigin } from './system'

/** The phone's share menu: shows what is passed on, and copies its link. False when it was closed without that. */
export const openShareMenu = async ({ title, path, imageUrl }: ShareContent): Promise<boolean> =>
  await openPanel<boolean>(() => import('./panels/SharePanel.vue'), { title, link: `${ownOrigin()}/#${path}`, imageUrl }) ?? false
