/*
 * Runs the position module against a faked phone and a faked backend. One test follows a sequence
 * of logins and moves and collects the PUT requests they cause; its steps build on each other,
 * because position, region and last report stay in module state. The other loads the module anew
 * for each stored value.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { authStore } from '@/utils/identity/auth'
import { here, locate, tellAtLogin } from './here'

const phone = vi.hoisted(() => ({ latitude: 29.85, longitude: 114.32 }))
vi.mock('@/platform/location', () => ({ getLocation: async () => ({ ...phone }) }))

let told: string[]
beforeEach(() => {
  told = []
  // One answer serves both the region lookup and the report; only a PUT is recorded, as token,
  // latitude and district.
  vi.stubGlobal('fetch', async (_: string, { method, headers, body }: RequestInit) => {
    const { latitude, district_code } = Object.fromEntries(new URLSearchParams(String(body)))
    if (method === 'PUT') told.push(`${new Headers(headers).get('token')} ${latitude} ${district_code}`)
    return new Response(JSON.stringify({ status: 1, data: { province: '湖北省', adcode: '421202' } }))
  })
})
afterEach(() => vi.unstubAllGlobals())

/**
 * Reports are sent without being awaited, so neither `locate` nor a login tells when they are
 * done.
 */
const settled = () => new Promise(resolve => setTimeout(resolve, 20))

test('the backend hears where the phone is at each login and after each move, not while it lies still', async () => {
  tellAtLogin()
  await locate()
  authStore.loginMember('guest', { is_guest: true })
  await settled()
  authStore.loginMember('resident')
  authStore.loginMember(null, { nickname: '小安' })
  await settled()
  // About 11 metres, under the 30 that count as a move; 29.853 is over 300 metres from 29.85.
  phone.latitude = 29.8501
  await locate()
  await settled()
  phone.latitude = 29.853
  await locate()
  await settled()
  expect(told).toEqual(['guest 29.85 421202', 'resident 29.85 421202', 'resident 29.853 421202'])
  expect([here.value, getStorage('userLocation')]).toMatchObject([{ latitude: 29.853 }, { latitude: 29.853 }])
})

test('the place of the last run is known at once, kept as a record or as its text', async () => {
  const place = { latitude: 30.1, longitude: 114.3, timestamp: 1 }
  for (const [stored, fields] of [[place, { lat: 30.1, lng: 114.3 }], [JSON.stringify(place), { lat: 30.1, lng: 114.3 }], [{ ...place, latitude: 0 }], ['no json'], [null]]) {
    setStorage('userLocation', stored)
    // Storage is read once, while the module loads.
    vi.resetModules()
    expect((await import('./here')).hereFields()).toEqual(fields)
  }
})
