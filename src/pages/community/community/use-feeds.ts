/*
 * Sets up the paged feeds of the community page over one region ref and two category filters.
 * Region and filters are read when a page is requested, so the caller has to reload a feed after
 * changing them. Posts are narrowed by city code, services, jobs and promotions by place name, and
 * the user's own posts by neither.
 */
import { type Ref, ref } from 'vue'
import { usePagedList } from '@/composables/paged-list'
import { apiEndpoints as at } from '@/shared/endpoints'
import { readOfferSummary, readPromotion, readSeekerSummary, readServiceSummary, readTownPost } from '@/shared/records/community'
import type { Raw } from '@/shared/records/fields'
import type { Id } from '@/types/id'
import type { Region } from '@/types/place'
import type { PagedList, Reply } from '@/types/reply'
import { apiGet } from '@/utils/api'

const PAGE_SIZE = 20
const SECONDHAND = 6

/** The town's feeds. Each keeps what it has until it is asked again; 0 is the filter that lets everything through. */
export function useFeeds(region: Ref<Partial<Region>>) {
  const serviceCategoryId = ref<Id>(0)
  const promotionCategoryId = ref<Id>(0)

  // Without a code the parameter is left out altogether, as spreading an empty object adds
  // nothing.
  const byCode = () => region.value.city_code ? { city_code: region.value.city_code } : {}
  const byName = () => {
    const { district, city } = region.value
    // The narrower name wins: with both a district and a city, only the district is sent. Empty
    // names, as for the whole country, send neither.
    return district ? { district } : city ? { city } : {}
  }
  const ofCategory = ({ value }: Ref<Id>) => value ? { category_id: value } : {}

  const feed = <Row>(load: (page: number) => Promise<Reply<PagedList<Raw>>>, read: (raw: Raw) => Row) => usePagedList({ load, read, pageSize: PAGE_SIZE })

  return {
    serviceCategoryId,
    promotionCategoryId,
    post: feed(page => apiGet(at.ugcPosts, { page, page_size: PAGE_SIZE, ...byCode() }), readTownPost),
    secondhand: feed(page => apiGet(at.ugcPosts, { post_type: SECONDHAND, page, limit: PAGE_SIZE, ...byCode() }), readTownPost),
    service: feed(page => apiGet(at.ugcServiceList, { page, page_size: PAGE_SIZE, ...byName(), ...ofCategory(serviceCategoryId) }), readServiceSummary),
    posting: feed(page => apiGet(at.jobPostingList, { page, page_size: PAGE_SIZE, ...byName() }), readOfferSummary),
    seeking: feed(page => apiGet(at.jobSeekingList, { page, page_size: PAGE_SIZE, ...byName() }), readSeekerSummary),
    promotion: feed(page => apiGet(at.promotionList, { page, page_size: PAGE_SIZE, ...byName(), ...ofCategory(promotionCategoryId) }), readPromotion),
    mine: feed(async page => {
      const { data, ...reply } = await apiGet(at.ugcMyPosts, { page, limit: PAGE_SIZE })
      // This endpoint calls its rows `posts`, so they are repeated as `list`, where the paged list
      // looks for them. Missing data stays missing instead of becoming an object without rows.
      return { ...reply, data: data && { ...data, list: data.posts } }
    }, readTownPost),
  }
}
