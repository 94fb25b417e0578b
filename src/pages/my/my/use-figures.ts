import { ref } from 'vue'
import type { MemberInfo } from '@/types/identity'
import { apiGet } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { furtherEndpoints } from '@/utils/further-endpoints'
import { authStore } from '@/utils/identity/auth'

interface Summary { member?: MemberInfo & { tel?: string; money?: string; score?: number }; couponCount?: number; cardCount?: number }
interface Interactions { follow_count?: number; like_count?: number; share_count?: number }

const nothing = { score: 0, money: '0.00', coupons: 0, cards: 0, memberships: 0, follows: 0, likes: 0, shares: 0, exclusive: 0 }

/** What a resident has, at one look. Each figure comes by itself; one that doesn't come keeps its last value. */
export function useFigures(onMember: (member: MemberInfo) => void) {
  const figures = ref({ ...nothing })

  /** Takes a reply only for the login that asked: another may have followed. */
  async function ask<Data>(path: string, take: (data: Data) => void) {
    const token = authStore.getMemberToken()
    const reply = await apiGet(path).catch(() => undefined)
    const counts = reply && (reply.status === 1 || reply.code === 0) && reply.data
    if (counts && authStore.getMemberToken() === token) take(reply.data!)
  }
  const set = (fields: Partial<typeof nothing>) => Object.assign(figures.value, fields)

  function load() {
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
  return { figures, load, clear: () => set(nothing) }
}
