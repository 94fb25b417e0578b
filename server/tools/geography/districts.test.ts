import { areaList } from '@vant/area-data'
import { afterAll, expect, test } from 'vitest'
import { createApp, startBackend } from '../../runtime/backend'
import { areas } from '../../runtime/folders'
import { districtCentres } from './district-centres'

const backend = await startBackend({ port: 0, secret: 'test' })
const app = createApp(backend, areas)
afterAll(() => backend.close())

const ask = async (path: string) => (await app.request(`/api/district/${path}`)).json()

test('a region holds its own parts, also those that stand directly under a province', async () => {
  expect((await ask('provinces')).data).toContainEqual({ adcode: '420000', name: '湖北省' })
  expect((await ask('cities?adcode=420000')).data).toContainEqual({ adcode: '429000', name: '省直辖县' })
  expect((await ask('districts?adcode=429000')).data).toContainEqual({ adcode: '429004', name: '仙桃市' })
  expect((await ask('districts?adcode=421200')).data).toHaveLength(6)
  expect(await ask('cities?adcode=4')).toMatchObject({ status: 0, msg: '没有这个地区' })
})

test('a search finds regions of every level with what they belong to', async () => {
  expect((await ask('search?keywords=海南')).data).toEqual([
    { adcode: '460000', name: '海南省', full_name: '海南省', type: 'province' },
    { adcode: '632500', name: '海南藏族自治州', full_name: '青海省 海南藏族自治州', type: 'city' },
    { adcode: '150303', name: '海南区', full_name: '内蒙古自治区 乌海市 海南区', type: 'district' },
  ])
})

test('a position lies in the district around it; far from the town nobody knows', async () => {
  expect(Object.keys(districtCentres).filter(code => !areaList.county_list[code])).toEqual([])
  expect((await ask('locate?latitude=29.8534&longitude=114.3226')).data).toMatchObject({ adcode: '421202', city_code: '421200', district: '咸安区' })
  expect(await ask('locate?latitude=39.9&longitude=116.4')).toMatchObject({ status: 0, msg: '暂时不认识这个位置所在的地区' })
})
