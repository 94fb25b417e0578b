/** Where the town lies: it learns that from its shops, wherever in the country they are. */
import { distanceBetween } from '../../../src/shared/format'
import { shops } from '../../catalog/shops/tables'
import { settings } from '../../core/settings'
import type { Store } from '../../core/store'
import { districtCentres } from './district-centres'
import type { Place } from './place'

/** Farther from every shop and every known centre, nobody can say where a position lies. */
const FARTHEST = 45_000

const centres = Object.entries(districtCentres).map(([districtCode, [latitude, longitude]]) => ({ districtCode, latitude, longitude }))

/** The district of what lies nearest to a position, be it a shop or the centre of a known district; the city, where that is all that its shops know. */
export function districtAt(store: Store, place: Place): string | undefined {
  const near = [...centres, ...store.kept(shops)].flatMap(({ districtCode, latitude, longitude }) => {
    const metres = districtCode ? distanceBetween(place, { latitude, longitude }) : Infinity
    return metres <= FARTHEST ? [{ districtCode, metres, isCity: districtCode.endsWith('00') }] : []
  })
  return near.sort((a, b) => Number(a.isCity) - Number(b.isCity) || a.metres - b.metres)[0]?.districtCode
}

/** Where most shops are: what names no place belongs there. */
export function homeOf(store: Store): string {
  const counts = new Map<string, number>()
  for (const { districtCode } of store.kept(shops)) if (districtCode) counts.set(districtCode, (counts.get(districtCode) ?? 0) + 1)
  const [most] = [...counts].sort(([, a], [, b]) => b - a)
  return most?.[0] ?? settings().homeCity
}

/** For what is somewhere in a district: its centre, or a shop there; nowhere, where neither is known. */
export function placeWithin(store: Store, district: string): Place {
  const known = [...centres, ...store.kept(shops)].find(({ districtCode, latitude }) => districtCode === district && latitude)
  return { latitude: known?.latitude ?? 0, longitude: known?.longitude ?? 0 }
}
