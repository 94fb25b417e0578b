import { openPanel } from './dialogs'
import { withQuery } from './request'
import { getDeviceInfo, isPhone } from './system'
import { isInWechat } from './wechat'

export interface MapPlace { latitude: number; longitude: number; name: string; address: string }

/** A typed address has no position where the phone doesn't tell its own. */
export type ChosenPlace = Pick<MapPlace, 'name' | 'address'> & Partial<MapPlace>

/** Finds the places that a word names, or all of them; the nearest first when it is known where the phone is. */
export type PlaceSearch = (keyword: string, near?: { latitude: number; longitude: number }) => Promise<MapPlace[]>

/** The phone's own map at a place; in WeChat's browser, which opens no other app, a map on the web. A computer has none: the place stands there in words and numbers. */
export async function openLocation(place: MapPlace) {
  if (isInWechat()) return void (location.href = webMapAddress(place))
  if (!isPhone()) return openPanel(() => import('./panels/NotePanel.vue'), { title: place.name || '位置', text: place.address, facts: { 纬度: place.latitude, 经度: place.longitude } })
  const { default: gcoord } = await import('gcoord')
  // The standard address speaks of the degrees that satellites give.
  const [longitude, latitude] = gcoord.transform([place.longitude, place.latitude], gcoord.GCJ02, gcoord.WGS84)
  location.href = mapAddress({ ...place, latitude, longitude }, getDeviceInfo().platform === 'ios')
}

/** What opens a phone's map application: Apple's has an address of its own. */
function mapAddress({ latitude, longitude, name, address }: MapPlace, isApple: boolean): string {
  const at = `${latitude.toFixed(6)},${longitude.toFixed(6)}`
  const label = encodeURIComponent(name || address || '位置')
  return isApple ? `https://maps.apple.com/?ll=${at}&q=${label}` : `geo:${at}?q=${at}(${label})`
}

/** Amap's page for the way there. */
const webMapAddress = ({ latitude, longitude, name, address }: MapPlace) =>
  withQuery('https://uri.amap.com/navigation', { to: `${longitude},${latitude},${name || address || '位置'}`, mode: 'car', src: 'Vorlane', coordinate: 'gaode', callnative: 0 })

/** Lets the user point at a place on the map; nothing when they gave up. In a browser they pick from what `search` finds. */
export const chooseLocation = (search: PlaceSearch) => openPanel<ChosenPlace>(() => import('./panels/PlacePanel.vue'), { search })
