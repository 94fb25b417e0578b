/** Where an address lies, as far as it says so. */
import { areaList } from '@vant/area-data'
import { cityOf, inRegion } from './regions'

const { city_list: cityNames, county_list: districtNames } = areaList

/** One of them is called 县, which stands in many an address. */
const SHORTEST = 3

/** The city whose full name a text holds. */
export const cityNamed = (text: string): string | undefined =>
  Object.keys(cityNames).find(code => cityNames[code].length >= SHORTEST && text.includes(cityNames[code]))

/** The district that an address names, else the city; where it names neither, the region that was known before. */
export function districtNamed(address: string, known: string): string {
  const city = cityNamed(address)
  const home = city && !inRegion(known, city) ? city : known
  return Object.keys(districtNames).find(code => inRegion(code, cityOf(home)) && address.includes(districtNames[code])) ?? home
}
