/** District codes have six digits: two for the province, two for the city, two for the district. */
import { areaList } from '@vant/area-data'
import { type Column, eq, like, or, type SQL, sql } from 'drizzle-orm'
import { choiceOf } from '../../core/choices'

/** What the codes of a region's districts begin with. */
const beginning = (region: string) => region.replace(/(00){1,2}$/, '')

/** A province and a city hold all their districts. Without a region everything counts. */
export const inRegion = (districtCode: string, region: string) => districtCode.startsWith(beginning(region))

export const cityOf = (districtCode: string) => districtCode.replace(/..$/, '00')

/** "成都", as people call it. */
export const cityNameOf = (districtCode: string) => (areaList.city_list[cityOf(districtCode)] ?? '').replace(/市$/, '')

/** The names of a region and of those that it belongs to. */
export function pathOf(adcode: string) {
  const province = areaList.province_list[`${adcode.slice(0, 2)}0000`] ?? ''
  const city = areaList.city_list[cityOf(adcode)] ?? ''
  const district = choiceOf(areaList.county_list, adcode) ?? ''
  return { province, city, district, full_name: [province, city, district].filter(Boolean).join(' ') }
}

/** The same for a table's rows. What is known to lie in the city alone counts in each of its districts. */
export const rowsIn = (districtCode: Column, region: string): SQL | undefined =>
  region ? or(like(districtCode, `${beginning(region).replace(/\D/g, '')}%`), eq(districtCode, cityOf(region))) : undefined

/** For a district or city that is known by its name alone; several may share it. */
export function rowsInNamed(districtCode: Column, name: string): SQL | undefined {
  if (!name) return undefined
  const codes = [areaList.county_list, areaList.city_list].flatMap(names => Object.keys(names).filter(code => names[code] === name))
  return or(...codes.map(code => rowsIn(districtCode, code))) ?? sql`false`
}
