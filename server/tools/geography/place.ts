/** Where somebody or something is: degrees in GCJ-02, as the maps of the phones use them. */
import type { Position } from '../../../src/types/place'
import { type AnyFields, type Call, refuse } from '../../core/call'

export type Place = Position

/** To a kilometre: of a place told exactly, whoever asks for the distance from several others would find the door. */
export const roughly = ({ latitude, longitude }: Place): Place => ({ latitude: Math.round(latitude * 100) / 100, longitude: Math.round(longitude * 100) / 100 })

/** The place that a call names, under any of the names that pages use. */
export function placeIn(call: Pick<Call<AnyFields>, 'number'>): Place | undefined {
  const latitude = call.number('latitude', 'lat')
  const longitude = call.number('longitude', 'lng', 'lon')
  return latitude && longitude && Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : undefined
}

/** The same for what is kept, and shown to others: a place that isn't on earth is refused. */
export const placeToKeep = (call: Pick<Call<AnyFields>, 'number'>): Place | undefined =>
  placeIn(call) ?? (call.number('latitude') && call.number('longitude') ? refuse('位置有误，请重新选择') : undefined)

/** Where the asker says they are; else where they were last. */
export const placeOf = (call: Pick<Call<AnyFields>, 'number' | 'maybeMember'>) => placeIn(call) ?? call.maybeMember?.lastPlace
