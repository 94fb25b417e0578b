/*
 * Holds the state behind a picker of province, city and district. Each level is a column that
 * pairs a loaded list with one chosen entry. Choosing by hand goes down level by level and loads
 * the next list, while `chooseByCode` fills the same columns from a known code. `missing` and
 * `region` read the columns back, as a hint at what is still to choose and as the finished result.
 */
import { computed, reactive, shallowRef } from 'vue'
import { useLatest } from '@/composables/latest'
import type { Region } from '@/types/place'
import type { Reply } from '@/types/reply'
import { getCities, getDistricts, getProvinces } from '@/utils/api'
import { logger } from '@/utils/log'
import { listOf } from '@/utils/reply'
import { ui } from '@/utils/ui'

/** A province, city or district by its six-digit code. */
export interface AreaEntry { adcode: string; name: string }
export type AreaColumn = ReturnType<typeof useColumn>

const log = logger('components/RegionPicker')

function useColumn(ask: (adcode: string) => Promise<Reply<AreaEntry[]>>, failure: string, onFailure = () => {}) {
  const entries = shallowRef<AreaEntry[]>([])
  const chosen = shallowRef<AreaEntry>()
  const { run: load, loading, cancel } = useLatest(ask, reply => { entries.value = listOf(reply.data) }, error => {
    log.error(failure, error)
    onFailure()
  })
  function clear() {
    // A list still on its way must be dropped first, or it would fill the emptied column with
    // entries of the former parent.
    cancel()
    entries.value = []
    chosen.value = undefined
  }
  // `reactive` unwraps the refs, which is why the code below reads and sets `chosen` and `entries`
  // without `.value`.
  return reactive({ entries, chosen, loading, load, clear })
}

/**
 * What the three columns offer and what is chosen in them. A choice empties the columns below it,
 * so a city always belongs to the chosen province and a district to the chosen city.
 */
export function useRegionChoice(maxLevel: () => number) {
  const provinces = useColumn(getProvinces, '加载省份失败', () => ui.showToast('加载失败'))
  const cities = useColumn(getCities, '加载城市失败')
  const districts = useColumn(getDistricts, '加载区县失败')

  async function loadProvinces() {
    // An empty list is asked for again, so a failed load can be repeated by calling this once
    // more.
    if (!provinces.entries.length) await provinces.load('')
  }

  async function chooseProvince(entry?: AreaEntry) {
    // Must be worked out before `chosen` is overwritten. Choosing the same province again keeps
    // its loaded cities and drops only the choices below.
    const hasCities = entry !== undefined && entry.adcode === provinces.chosen?.adcode && cities.entries.length > 0
    provinces.chosen = entry
    cities.chosen = undefined
    districts.clear()
    if (hasCities) return
    cities.clear()
    if (entry) await cities.load(entry.adcode)
  }

  async function chooseCity(entry?: AreaEntry) {
    cities.chosen = entry
    districts.clear()
    if (entry && maxLevel() >= 3) await districts.load(entry.adcode)
  }

  /** Chooses a region by its code, with all that it belongs to; false when that is unknown or the user went on meanwhile. */
  async function chooseByCode({ adcode, name }: AreaEntry, level: number): Promise<boolean> {
    // The leading digits give the parent's code: 123456 is looked up as 120000 among provinces and
    // as 123400 among cities.
    const find = ({ entries }: AreaColumn, digits: number) => entries.find(entry => entry.adcode === adcode.slice(0, digits).padEnd(6, '0'))
    await loadProvinces()
    const province = find(provinces, 2)
    await chooseProvince(province)
    // While the cities were loading, the user may have chosen another province, which must not be
    // overwritten.
    if (!province || provinces.chosen !== province) return false
    // Not awaited, yet it chooses the city and clears the districts before its first wait. So the
    // district set next stays, while its list loads in the background.
    if (level >= 2) void chooseCity(find(cities, 4))
    if (level >= 3) districts.chosen = { adcode, name }
    return true
  }

  const columns = [provinces, cities, districts]
  const missing = computed(() => {
    // Finds the topmost level without a choice; -1, when none is missing, picks no text and ends
    // as ''.
    const level = columns.findIndex(({ chosen }, index) => index < maxLevel() && !chosen)
    return ['请选择省份', '请选择城市', '请选择区县'][level] ?? ''
  })

  function region(): Region {
    const [province, city, district] = columns.map(({ chosen }) => chosen ?? { adcode: '', name: '' })
    const path = [province, city, district].slice(0, maxLevel())
    // The region is named after its deepest allowed level: with a maximum of 2 that is the city,
    // and `full_name` joins province and city.
    const { name, adcode } = path[path.length - 1]
    return {
      province: province.name, province_code: province.adcode,
      city: city.name, city_code: city.adcode,
      district: district.name, district_code: district.adcode,
      name, region_code: adcode, full_name: path.map(part => part.name).join(' '),
    }
  }

  return { provinces, cities, districts, missing, loadProvinces, chooseProvince, chooseCity, chooseByCode, region }
}
