import { reactive } from 'vue'
import { useMemberNews } from '@/composables/member-news'
import { useRenewed } from '@/composables/renewal'
import { useWheneverShown } from '@/composables/whenever-shown'
import { onUnload } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { apiGet } from '@/utils/api'
import { actingMemberId, authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'
import { MemberWS } from '@/utils/sockets/member-socket'

const log = logger('pages/chat/chat')

export type Inbox = ReturnType<typeof useInbox>

/** How many notices and messages of shops the user hasn't read; it grows as they arrive. */
export function useInbox() {
  const unread = reactive({ all: 0, notices: 0, chats: 0 })
  const { run: loadUnreadCount } = useRenewed(
    () => apiGet(apiEndpoints.memberNoticeUnread),
    reply => {
      if (!succeeded(reply) || !reply.data) return
      const { count = 0, notice_count = 0, cs_count = 0 } = reply.data
      Object.assign(unread, { all: count, notices: notice_count, chats: cs_count })
    },
    error => log.error('加载未读消息数失败:', error),
  )
  useWheneverShown(() => {
    if (authStore.isLoggedIn()) void loadUnreadCount()
  })

  if (authStore.isMemberLoggedIn()) MemberWS.connect(actingMemberId(), authStore.getMemberToken())
  useMemberNews('cs_message', () => count('chats'))
  useMemberNews('notice_message', () => count('notices'))
  onUnload(() => MemberWS.disconnect())

  function count(kind: 'notices' | 'chats') {
    unread[kind]++
    unread.all++
    // A count that is on its way, or has just come, may or may not have it.
    void loadUnreadCount()
  }
  return { unread }
}
