import { onScopeDispose } from 'vue'
import { MemberWS } from '@/utils/sockets/member-socket'

/** Hears when a shop has written, or sent a notice, for as long as the page stands. */
export function useMemberNews(kind: 'cs_message' | 'notice_message', hear: () => void) {
  // eslint-disable-next-line no-restricted-syntax -- the one who also stops listening
  MemberWS.on(kind, hear)
  onScopeDispose(() => MemberWS.off(kind, hear))
}
