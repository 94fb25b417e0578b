/*
 * Loads the comments of a post and sends new ones. `load` has to come first, since it sets the
 * post id that sending relies on. `answer` picks the comment to reply to, and after a successful
 * submission the draft is cleared and both the comments and the caller's data are refreshed.
 */
import { computed, ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { useRecord } from '@/composables/loaded'
import { useScroll } from '@/platform/page'
import { readComment } from '@/shared/records/community'
import type { PostComment } from '@/types/community'
import { apiGet, apiPost, recordPath } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { needsResident } from '@/utils/identity/login-step'

const MOST = 50

/** The newest comments of a post, and the one that is being written, perhaps in answer to another. */
export function useComments(onWritten: () => Promise<void>) {
  const text = ref('')
  const answered = shallowRef<PostComment>()
  const hint = computed(() => answered.value ? `回复 ${answered.value.member_name}...` : '写评论...')
  const scroll = useScroll()
  let postId = ''

  const { record: comments, failure, open, reload } = useRecord({
    load: id => apiGet(recordPath('ugcComments', id), { page: 1, limit: MOST }),
    read: ({ comments = [] }) => comments.map(readComment),
    missing: '加载失败',
  })
  function load(id: string) {
    postId = id
    return open(id)
  }

  function answer(comment: PostComment) {
    answered.value = comment
    scroll('end')
  }

  const { run, busy: sending } = useAction({
    // A comment on the post itself has no `answered`, so the member id is undefined.
    run: () => apiPost(recordPath('ugcComment', postId), { content: text.value, reply_to_member_id: answered.value?.member_id }),
    success: '评论成功',
    failure: '评论失败',
    async onSuccess() {
      // Cleared only after success, so a failed attempt keeps the text and the person it answers.
      text.value = ''
      answered.value = undefined
      behaviorTracker.comment('post', postId)
      await Promise.all([reload(), onWritten()])
    },
  })

  async function submit() {
    // Blank text is turned away first, so nobody is asked to log in for nothing.
    if (text.value.trim() && needsResident()) await run()
  }
  return { comments, failure, reload, text, hint, answer, submit, sending, load }
}
