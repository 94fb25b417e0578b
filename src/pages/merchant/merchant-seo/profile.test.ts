import { expect, test } from 'vitest'
import { bodyOf, readProfile, scoreOf } from './profile'

test('a profile is read in any of its forms, and goes back with what the page doesn’t know but without what is the server’s', () => {
  const profile = readProfile({
    id: 3, business_id: 1, service_items: '奶茶', facilities: null, price_range: '暂无', has_wifi: true, live_music: null, template_tags: ['文艺清新'], custom_tags: ['江景'],
    roof_garden: 1, store_photos: [{ url: '/c', order: 2 }, { url: '/a', order: 0, isCover: true }, { url: '/b' }],
  })
  expect(profile).toMatchObject({ service_items: ['奶茶'], facilities: [], price_range: '', has_wifi: 1, live_music: 0 })
  expect(profile.store_photos.map(({ url }) => url)).toEqual(['/a', '/b', '/c'])
  const body = bodyOf(profile)
  expect(body).toMatchObject({ ambiance_tags: ['文艺清新', '江景'], roof_garden: 1, store_photos: [{ order: 0 }, { order: 1 }, { order: 2 }] })
  expect(Object.keys(body)).not.toEqual(expect.arrayContaining(['id']))
  expect(body).not.toHaveProperty('enriched_fields')
})

test.each([[11, 0, 79], [12, 0, 86], [0, 1, 7], [15, 0, 107]])('%d enriched dimensions and %d photos make %d%%', (dimensions, photos, score) => {
  expect(scoreOf(readProfile({ enriched_fields: Array(dimensions).fill('x'), store_photos: Array(photos).fill({ url: '/a' }) }))).toBe(score)
})
