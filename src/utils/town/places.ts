import { chooseLocation, type MapPlace } from '@/platform/maps'
import type { PagedList } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { listOf } from '@/utils/reply'

/** Lets the user choose one of the town's places; nothing when he gave up. */
export const choosePlace = () => chooseLocation(async (keyword, near) =>
  listOf((await apiGet<PagedList<MapPlace>>('/api/place/list', { keyword, ...near, pageSize: 30 })).data))

/** An address with the name of the place, as one line. */
export const placeText = ({ address, name }: MapPlace) => address + name
