import { reactive } from 'vue'
import { useRecord } from '@/composables/loaded'
import { decoded, onLoad } from '@/platform/page'
import { getStorage, setStorage } from '@/platform/storage'
import type { Raw } from '@/shared/records/fields'
import type { Listing } from '@/types/community'
import { apiGet, recordPath } from '@/utils/api'
import { actingMemberId } from '@/utils/identity/auth'
import { type Liked, toggleLike } from '@/utils/member/posts'

interface ListingOptions {
  key: 'ugcServiceDetail' | 'ugcJobDetail'
  read: (raw: Raw) => Listing
  /** Where the phone keeps the ids that a member likes; their own id follows. */
  likes: string
}

export type OpenListing = ReturnType<typeof useListing>

/** A service or a job by the id in the page's query, and whether this phone's member likes it. */
export function useListing({ key, read, likes }: ListingOptions) {
  const liked = reactive<Liked>({ is_liked: false, like_count: 0 })
  let listingId = ''

  const { record: listing, failure, open, reload } = useRecord({
    load: id => apiGet(recordPath(key, id)),
    read,
    missing: '内容不存在或已删除',
    lost: '网络错误',
    onLoaded({ like_count }) { Object.assign(liked, { is_liked: likedIds().includes(listingId), like_count }) },
  })

  onLoad(({ id }) => {
    listingId = decoded(id) ?? ''
    void open(listingId)
  })

  /** As texts: the id comes from the page's query. */
  function likedIds(): string[] {
    const memberId = actingMemberId()
    const ids = memberId && getStorage<unknown>(likes + memberId)
    return Array.isArray(ids) ? ids.map(String) : []
  }

  async function like() {
    const isLiked = await toggleLike(liked, recordPath(key, listingId, '/like'))
    if (isLiked === undefined) return
    const others = likedIds().filter(id => id !== listingId)
    setStorage(likes + actingMemberId(), isLiked ? [...others, listingId] : others)
  }

  return reactive({ listing, failure, reload, liked, like })
}
