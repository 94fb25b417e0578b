/*
 * Turns a chat message into a community post. `begin` remembers the message, and `step` says which
 * dialog stands open for it. The confirmation posts the message directly, with kind and title
 * taken from its text, while the menu hands the text to the publish page. After a direct post the
 * message is flagged and the history saved, and `canPublish` then turns it down.
 */
import { ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { apiEndpoints } from '@/shared/endpoints'
import type { ChatMessage } from '@/types/chat'
import { apiPost } from '@/utils/api'
import { openPage } from '@/utils/links'
import { storedRegion } from '@/utils/place/region'
import type { Conversation } from './use-conversation'

const TITLE_LENGTH = 20

interface PostKind { post_type: number; prefix: string; tag: string; words?: RegExp }

/** The first whose words the text holds; a plain post has none. */
const postKinds: PostKind[] = [
  { post_type: 3, prefix: '【招聘】', tag: '招聘', words: /招聘|招人|岗位|职位|hiring/i },
  { post_type: 4, prefix: '【求职】', tag: '求职', words: /求职|找工作|简历|求推荐/ },
  { post_type: 2, prefix: '【便民】', tag: '便民', words: /转让|出售|求购|二手|闲置/ },
  { post_type: 1, prefix: '【分享】', tag: '动态' },
]
/**
 * The last kind has no words and takes whatever is left, which is why `!` holds; it must stay
 * last. Order also settles a text that fits two kinds: "招聘二手车司机" holds 招聘 and 二手 and becomes
 * post_type 3.
 */
export const postKindOf = (text: string) => postKinds.find(({ words }) => !words || words.test(text))!

/**
 * A text of exactly 20 units is too short, one of 21 will do. `length` counts an emoji as two or
 * more.
 */
export const canPublish = ({ content, _published }: ChatMessage) => content.length > TITLE_LENGTH && !_published

export type Publishing = ReturnType<typeof usePublishing>

/** Brings what the user wrote to the assistant into the community as well. */
export function usePublishing({ saveChatHistory }: Conversation) {
  /** The message that it is about, and what is open for it. */
  const message = shallowRef<ChatMessage>()
  const step = ref<'none' | 'confirm' | 'menu' | 'published'>('none')

  function begin(chosen: ChatMessage, at: 'confirm' | 'menu') {
    message.value = chosen
    step.value = at
  }

  const { run: publish } = useAction({
    run({ content }: ChatMessage) {
      const { post_type, prefix } = postKindOf(content)
      // One by one, so that no emoji is cut in half.
      const characters = [...content]
      // The prefix is not counted: 25 characters give the prefix, the first 20 and "...", while 20
      // characters stay whole and get no dots.
      const title = prefix + characters.slice(0, TITLE_LENGTH).join('') + (characters.length > TITLE_LENGTH ? '...' : '')
      // Either code falls back to the region's general one, and to an empty text if that is
      // missing too.
      const { city_code, district_code, region_code = '' } = storedRegion()
      return apiPost(apiEndpoints.ugcPost, {
        title, content, post_type, city_code: city_code || region_code, district_code: district_code || region_code,
      })
    },
    loading: '发布中...',
    failure: '发布失败',
    onSuccess(_, done) {
      // The flag goes on before the history is saved, so that it can be saved along. It goes on
      // the message that was published, even if another was chosen while the request ran.
      done._published = true
      saveChatHistory()
      message.value = done
      step.value = 'published'
    },
  })

  function confirmWuvuPublish() {
    step.value = 'none'
    if (message.value?.content) void publish(message.value)
  }

  function publishAs(type: 'post' | 'service' | 'job-posting' | 'job-seeking') {
    step.value = 'none'
    void openPage('pages/community/publish', { type, content: message.value?.content })
  }

  function goToCommunity() {
    step.value = 'none'
    void openPage('pages/community/community')
  }

  return {
    message,
    step,
    showWuvuConfirm: (message: ChatMessage) => begin(message, 'confirm'),
    showPublishToUGC: (message: ChatMessage) => begin(message, 'menu'),
    confirmWuvuPublish,
    publishAs,
    goToCommunity,
  }
}
