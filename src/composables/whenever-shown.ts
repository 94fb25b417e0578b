import { NETWORK_RETURNED } from '@/platform/app'
import { onShow, pageListener } from '@/platform/page'

/** Loads whenever the page shows, and when the network returns: a start without one isn't the last word. */
export function useWheneverShown(load: () => void) {
  onShow(load)
  pageListener(NETWORK_RETURNED, load)
}
