/** China's provinces, cities and districts by their six-digit codes, and in which of them a position lies. */
import { areaList } from '@vant/area-data'
import type { Id } from '../../../src/types/id'
import { area, get } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { placeOf } from './place'
import { listPlaces } from './places'
import { pathOf } from './regions'
import { districtAt } from './whereabouts'

const { province_list: provinceNames, city_list: cityNames, county_list: districtNames } = areaList

const MOST_HITS = 30

declare module '../../core/calls' { interface Areas { districts: typeof districts } }
export const districts = area({
  districtProvinces: get(() => entries(provinceNames)),
  districtCities: get((call: Call<{ adcode?: Id }>) => within(call, provinceNames, cityNames, 2)),
  districtDistricts: get((call: Call<{ adcode?: Id }>) => within(call, cityNames, districtNames, 4)),
  districtSearch: get(search),
  locateDistrict: get(locate),
  placeList: get(listPlaces),
})

const entries = (names: Record<string, string>) => Object.entries(names).map(([adcode, name]) => ({ adcode, name }))

/** What belongs to the named region: codes that begin as its own does. */
function within(call: Call<{ adcode?: Id }>, parents: Record<string, string>, children: Record<string, string>, digits: number) {
  const code = call.text('adcode')
  if (!isChoice(parents, code)) refuse('没有这个地区')
  return entries(children).filter(({ adcode }) => adcode.startsWith(code.slice(0, digits)))
}

function search(call: Call<{ keywords: string }>) {
  const keywords = call.text('keywords') || refuse('请输入地区名称')
  const hits = Object.entries({ province: provinceNames, city: cityNames, district: districtNames }).flatMap(([type, names]) =>
    entries(names).filter(({ name }) => name.includes(keywords)).map(hit => ({ ...hit, full_name: pathOf(hit.adcode).full_name, type })))
  return hits.slice(0, MOST_HITS)
}

function locate(call: Call) {
  const adcode = districtAt(call.store, placeOf(call) ?? refuse('缺少位置')) ?? refuse('暂时不认识这个位置所在的地区')
  const { full_name, ...names } = pathOf(adcode)
  return {
    ...names, full_name, formatted_address: full_name, adcode, district_code: adcode, city_code: `${adcode.slice(0, 4)}00`,
  }
}
