import { computed, ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { useRenewed } from '@/composables/renewal'
import { useScroll } from '@/platform/page'
import { readComment } from '@/shared/records/community'
import type { PostComment } from '@/types/community'
import { apiGet, apiPost, recordPath } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { needsResident } from '@/utils/identity/login-step'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'

const MOST = 50

/** The newest comments of a post, and the one that is being written, perhaps in answer to another. */
export function useComments(onWritten: () => Promise<void>) {
  const comments = shallowRef<PostComment[]>([])
  const text = ref('')
  const answered = shallowRef<PostComment>()
  const hint = computed(() => answered.value ? `回复 ${answered.value.member_name}...` : '写评论...')
  const scroll = useScroll()
  let postId = ''

  const { run: load } = useRenewed((id: string) => {
    postId = id
    return apiGet(recordPath('ugcComments', id), { page: 1, limit: MOST })
  }, reply => {
    if (succeeded(reply)) comments.value = (reply.data?.comments ?? []).map(readComment)
  }, error => logger('pages/community/post-detail').error('加载评论失败:', error))

  function answer(comment: PostComment) {
    answered.value = comment
    scroll('end')
  }

  const { run, busy: sending } = useAction({
    run: () => apiPost(recordPath('ugcComment', postId), { content: text.value, reply_to_member_id: answered.value?.member_id }),
    success: '评论成功',
    failure: '评论失败',
    async onSuccess() {
      text.value = ''
      answered.value = undefined
      behaviorTracker.comment('post', postId)
      await Promise.all([load(postId), onWritten()])
    },
  })

  async function submit() {
    if (text.value.trim() && needsResident()) await run()
  }
  return { comments, text, hint, answer, submit, sending, load }
}
