import { openPanel } from './dialogs'

export interface MapPlace { latitude: number; longitude: number; name: string; address: string }

/** Finds the places that a word names, or all of them; the nearest first when it is known where the phone is. */
export type PlaceSearch = (keyword: string, near?: { latitude: number; longitude: number }) => Promise<MapPlace[]>

/** The phone's own map at a place. A browser has none: the place stands there in words and numbers. */
export const openLocation = (place: MapPlace) => openPanel(() => import('./panels/LocationPanel.vue'), { ...place })

/** Lets the user point at a place on the map; nothing when he gave up. In a browser he picks from what `search` finds. */
export const chooseLocation = (search: PlaceSearch) => openPanel<MapPlace>(() => import('./panels/PlacePanel.vue'), { search })
