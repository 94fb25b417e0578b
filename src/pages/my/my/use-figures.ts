import { ref } from 'vue'
import { useRenewal } from '@/composables/renewal'
import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { MemberInfo } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { eitherSucceeded, failureText } from '@/utils/reply'

interface Figures {
  score?: number
  money?: string
  coupons?: number
  cards?: number
  memberships?: number
  follows?: number
  likes?: number
  shares?: number
  exclusive?: number
}

/** What a resident has, at one look. Each figure comes by itself; one that doesn't come keeps its last value, and `failure` says why it has none. */
export function useFigures(onMember: (member: MemberInfo) => void) {
  const figures = ref<Figures>({})
  const failure = ref('')

  /** Takes a reply only for the login that asked: another may have followed. */
  async function take<Data>(call: Promise<Reply<Data>>, use: (data: Data) => void) {
    const token = authStore.getMemberToken()
    const reply = await call.catch(() => undefined)
    if (authStore.getMemberToken() !== token) return
    if (reply && eitherSucceeded(reply) && reply.data) use(reply.data)
    else failure.value = failureText(reply, '加载失败')
  }
  const set = (fields: Figures) => Object.assign(figures.value, fields)

  const noteAsked = useRenewal(async () => { if (authStore.isMemberLoggedIn()) load() })
  function load() {
    noteAsked()
    failure.value = ''
    void take(apiGet(apiEndpoints.memberSummary), ({ member, couponCount = 0, cardCount = 0 }) => {
      set({ score: member?.score ?? 0, money: member?.money ?? '0.00', coupons: couponCount, cards: cardCount })
      if (!member) return
      const { id, nickname = '', avatar = '', tel, phone } = member
      onMember({ ...authStore.getMemberInfo(), id, nickname, avatar, phone: tel || phone || '' })
    })
    void take(apiGet(furtherEndpoints.merchantMemberships), ({ count = 0 }) => set({ memberships: count }))
    void take(apiGet(furtherEndpoints.memberInteractionStats), data => set({ follows: data.follow_count ?? 0, likes: data.like_count ?? 0, shares: data.share_count ?? 0 }))
    void take(apiGet(apiEndpoints.exclusiveCount), ({ count = 0 }) => set({ exclusive: count }))
  }
  return { figures, failure, load, clear: () => { figures.value = {} } }
}
