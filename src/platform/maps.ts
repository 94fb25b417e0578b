import { openPanel } from './dialogs'

export interface MapPlace { latitude: number; longitude: number; name: string; address: string }

/** The phone's own map at a place. A browser has none: the place stands there in words and numbers. */
export const openLocation = (place: MapPlace) => openPanel(() => import('./panels/LocationPanel.vue'), { ...place })
