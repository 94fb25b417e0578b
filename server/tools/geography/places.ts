/** The map of the town: what a phone finds when somebody points at a place. */
import { distanceBetween } from '../../../src/shared/format'
import { shops } from '../../catalog/shops/tables'
import type { Call, Paging } from '../../core/call'
import { isSampleTown } from '../../core/sample'
import { placeOf } from './place'

/** Where the sample's people live, work and meet; the shops stand on the map by themselves. */
const landmarks: [name: string, address: string, latitude: number, longitude: number][] = [
  ['淦河上院', '咸宁市咸安区淦河大道95号', 29.8514, 114.3226],
  ['桂语花园', '咸宁市咸安区金桂路26号', 29.8538, 114.3271],
  ['书台街社区', '咸宁市咸安区书台街60号', 29.8549, 114.3236],
  ['温泉新村', '咸宁市咸安区温泉路90号', 29.8472, 114.3214],
  ['银泉公馆', '咸宁市咸安区银泉大道118号', 29.8487, 114.3229],
  ['永安小区', '咸宁市咸安区永安大道180号', 29.8609, 114.3184],
  ['茶花里', '咸宁市咸安区茶花路46号', 29.8463, 114.3275],
  ['双鹤桥', '咸宁市咸安区双鹤路', 29.8493, 114.3206],
  ['咸安区人民政府', '咸宁市咸安区贺胜路', 29.8527, 114.2988],
  ['潜山国家森林公园', '咸宁市咸安区桂花路', 29.8334, 114.3292],
  ['咸宁北站', '咸宁市咸安区贺胜路', 29.8989, 114.3056],
  ['陆水湖花园', '赤壁市陆水湖大道41号', 29.7224, 113.8971],
  ['赤壁站', '赤壁市河北大道', 29.7306, 113.8879],
  ['珞喻路学生公寓', '武汉市洪山区珞喻路640号', 30.5099, 114.3593],
  ['街道口', '武汉市洪山区珞狮南路', 30.5271, 114.3541],
]

/**
 * The sample's landmarks, when this town is the sample, and the open shops go into one list, which
 * is then narrowed by keyword, ordered and cut into a page. Sorting has to come before
 * `call.page`, or only the places within a page would be in order.
 */
export function listPlaces(call: Call<{ keyword?: string } & Paging>) {
  const keyword = call.text('keyword')
  const near = placeOf(call)
  // A shop whose latitude or longitude is missing or zero is left out, as it can't be shown on a
  // map.
  const known = [
    ...(isSampleTown(call.store) ? landmarks : []).map(([name, address, latitude, longitude]) => ({ name, address, latitude, longitude })),
    ...call.store.kept(shops, { closed: false }).flatMap(({ name, address, latitude, longitude }) => latitude && longitude ? [{ name, address, latitude, longitude }] : []),
  ]
  // Address and name are searched as one string, so a keyword may run from the end of the address
  // into the name. An empty keyword fits everything.
  const found = known.filter(({ name, address }) => (address + name).includes(keyword))
  return call.page(near ? found.sort((a, b) => distanceBetween(near, a) - distanceBetween(near, b)) : found)
}
