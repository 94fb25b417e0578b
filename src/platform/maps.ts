import { openPanel } from './dialogs'

export interface MapPlace { latitude: number; longitude: number; name: string; address: string }

/** Finds the places that a word names, or all of them; the nearest first when it is known where the phone is. */
export type PlaceSearch = (keyword: string, near?: { latitude: number; longitude: number }) => Promise<MapPlace[]>

/** The phone's own map at a place. A computer has none: the place stands there in words and numbers. */
export async function openLocation(place: MapPlace) {
  if (!matchMedia('(pointer: coarse)').matches) return openPanel(() => import('./panels/LocationPanel.vue'), { ...place })
  const { default: gcoord } = await import('gcoord')
  // The standard address speaks of the degrees that satellites give.
  const [longitude, latitude] = gcoord.transform([place.longitude, place.latitude], gcoord.GCJ02, gcoord.WGS84)
  location.href = mapAddress({ ...place, latitude, longitude }, /iPhone|iPad|Macintosh/.test(navigator.userAgent))
}

/** What opens a phone's map application: Apple's has an address of its own. */
function mapAddress({ latitude, longitude, name, address }: MapPlace, isApple: boolean): string {
  const at = `${latitude.toFixed(6)},${longitude.toFixed(6)}`
  const label = encodeURIComponent(name || address || '位置')
  return isApple ? `https://maps.apple.com/?ll=${at}&q=${label}` : `geo:${at}?q=${at}(${label})`
}

/** Lets the user point at a place on the map; nothing when he gave up. In a browser he picks from what `search` finds. */
export const chooseLocation = (search: PlaceSearch) => openPanel<MapPlace>(() => import('./panels/PlacePanel.vue'), { search })
