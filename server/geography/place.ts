/** Where somebody or something is: degrees in GCJ-02, as the maps of the phones use them. */
import type { Call } from '../call'

export interface Place { latitude: number; longitude: number }

/** Where the asker says he is, under any of the names that pages use; else where he was last. */
export function placeOf(call: Pick<Call, 'number' | 'maybeMember'>): Place | undefined {
  const latitude = call.number('latitude', 'lat')
  const longitude = call.number('longitude', 'lng', 'lon')
  return latitude && longitude ? { latitude, longitude } : call.maybeMember?.lastPlace
}
