import { type Ref, ref } from 'vue'
import { usePagedList } from '@/composables/paged-list'
import type { Fields } from '@/platform/request'
import type { Id } from '@/types/id'
import type { Region } from '@/types/place'
import type { PagedList } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { apiEndpoints as at } from '@/utils/endpoints'
import { readOfferSummary, readPromotion, readSeekerSummary, readServiceSummary, readTownPost } from '@/utils/records/community'
import type { Raw } from '@/utils/records/fields'
import { listOf } from '@/utils/reply'

const PAGE_SIZE = 20
const SECONDHAND = 6

type Page = PagedList<Raw> & { posts?: Raw[] }

/** The town's feeds. Each keeps what it has until it is asked anew; 0 is the filter that lets everything through. */
export function useFeeds(region: Ref<Partial<Region>>) {
  const serviceCategoryId = ref<Id>(0)
  const promotionCategoryId = ref<Id>(0)

  const byCode = () => region.value.city_code ? { city_code: region.value.city_code } : {}
  const byName = () => {
    const { district, city } = region.value
    return district ? { district } : city ? { city } : {}
  }
  const ofCategory = ({ value }: Ref<Id>) => value ? { category_id: value } : {}

  const feed = <Row>(path: string, read: (raw: Raw) => Row, asked: () => Fields = () => ({})) => usePagedList<Row, Raw>({
    load: page => apiGet(path, { page, page_size: PAGE_SIZE, ...asked() }),
    rowsOf: ({ data }) => (data as Page | undefined)?.posts ?? listOf(data),
    read,
    pageSize: PAGE_SIZE,
  })

  return {
    serviceCategoryId,
    promotionCategoryId,
    post: feed(at.ugcPosts, readTownPost, byCode),
    secondhand: feed(at.ugcPosts, readTownPost, () => ({ post_type: SECONDHAND, limit: PAGE_SIZE, ...byCode() })),
    service: feed(at.ugcServiceList, readServiceSummary, () => ({ ...byName(), ...ofCategory(serviceCategoryId) })),
    posting: feed(at.jobPostingList, readOfferSummary, byName),
    seeking: feed(at.jobSeekingList, readSeekerSummary, byName),
    promotion: feed(at.promotionList, readPromotion, () => ({ ...byName(), ...ofCategory(promotionCategoryId) })),
    mine: feed(at.ugcMyPosts, readTownPost, () => ({ limit: PAGE_SIZE })),
  }
}
