import { openPanel } from './dialogs'
import type { ShareContent } from './page'
import { ownOrigin } from './system'

/** The phone's share menu: shows what is passed on, and copies its link. */
export const openShareMenu = ({ title, path, imageUrl }: ShareContent) =>
  openPanel(() => import('./panels/SharePanel.vue'), { title, link: `${ownOrigin()}/#${path}`, imageUrl })
