import { ref } from 'vue'
import type { MemberInfo } from '@/types/identity'
import { apiGet } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { furtherEndpoints } from '@/utils/further-endpoints'
import { authStore } from '@/utils/identity/auth'
import { eitherSucceeded, failureText } from '@/utils/reply'

interface Summary { member?: MemberInfo & { tel?: string; money?: string; score?: number }; couponCount?: number; cardCount?: number }
interface Interactions { follow_count?: number; like_count?: number; share_count?: number }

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
  async function ask<Data>(path: string, take: (data: Data) => void) {
    const token = authStore.getMemberToken()
    const reply = await apiGet(path).catch(() => undefined)
    if (authStore.getMemberToken() !== token) return
    if (reply && eitherSucceeded(reply) && reply.data) take(reply.data)
    else failure.value = failureText(reply, '加载失败')
  }
  const set = (fields: Figures) => Object.assign(figures.value, fields)

  function load() {
    failure.value = ''
    void ask<Summary>(apiEndpoints.memberSummary, ({ member, couponCount = 0, cardCount = 0 }) => {
      set({ score: member?.score ?? 0, money: member?.money ?? '0.00', coupons: couponCount, cards: cardCount })
      if (!member) return
      const { id, nickname = '', avatar = '', tel, phone } = member
      onMember({ ...authStore.getMemberInfo(), id, nickname, avatar, phone: tel || phone || '' })
    })
    void ask<{ count?: number }>(furtherEndpoints.merchantMemberships, ({ count = 0 }) => set({ memberships: count }))
    void ask<Interactions>(furtherEndpoints.memberInteractionStats, data => set({ follows: data.follow_count ?? 0, likes: data.like_count ?? 0, shares: data.share_count ?? 0 }))
    void ask<{ count?: number }>(apiEndpoints.exclusiveCount, ({ count = 0 }) => set({ exclusive: count }))
  }
  return { figures, failure, load, clear: () => { figures.value = {} } }
}
