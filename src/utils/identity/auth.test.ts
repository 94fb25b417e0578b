import { expect, test, vi } from 'vitest'
import { getStorage, setStorage, storageKeys } from '@/platform/storage'
import { actingMemberId, authStore, encodeStoredValue } from './auth'

test('an identity is stored encoded, the member’s token also plain', () => {
  authStore.loginMember('abc', { id: 1 })
  expect(getStorage('memberToken')).toBe('B64:YWJj')
  expect(getStorage('memberInfo')).toBe('B64:eyJpZCI6MX0=')
  expect(getStorage('token')).toBe('abc')
  expect(encodeStoredValue('中')).toBe('B64:5Lit')
})

test.each([
  ['encoded', encodeStoredValue('{"id":7,"nickname":"小安>?"}')],
  ['escaped and broken into lines', encodeStoredValue('{"id":7,"nickname":"小安>?"}').replace(/\+/g, '&amp;#43;').replace(/(.{9})/g, '$1\n')],
  ['plain JSON', '{"id":7,"nickname":"小安>?"}'],
  ['a record', { id: 7, nickname: '小安>?' }],
])('a profile stored as %s reads the same', (_, stored) => {
  setStorage('memberInfo', stored)
  expect(authStore.getMemberInfo()).toEqual({ id: 7, nickname: '小安>?' })
})

test('an unreadable profile reads as none', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  setStorage('memberInfo', 'B64:%%%')
  expect(authStore.getMemberInfo()).toBeNull()
})

test('each kind logs in and out by itself; the member comes first', () => {
  authStore.login('merchant', 12, { id: 3 })
  authStore.loginStaff('s', { id: 4, name: '小周' })
  authStore.loginMember('m', { id: 1 })
  expect(authStore.getMerchantToken()).toBe('12')
  expect(authStore.getCurrentIdentity()).toEqual({ type: 'member', token: 'm', info: { id: 1 } })
  authStore.setMemberInfo({ phone: '138' })
  expect(authStore.getMemberInfo()).toEqual({ id: 1, phone: '138' })

  authStore.logoutMember()
  expect(authStore.getLegacyToken()).toBe('12')
  authStore.logout()
  expect(storageKeys()).toEqual([])
})

test.each([
  ['nobody', undefined, undefined],
  ['a guest', { id: 8, is_guest: true }, undefined],
  ['the shop’s owner', { id: 2 }, 'owner'],
  ['somebody else', { id: 3 }, 'former'],
])('with a shop’s login comes its owner’s own; when it ends, the phone is left as it was for %s', (_, former, left) => {
  if (former) authStore.loginMember('former', former)
  authStore.loginMerchant('shop', { id: 1 })
  authStore.bringMember('owner', { id: 2 })
  expect(actingMemberId()).toBe(2)
  authStore.logoutMerchant()
  expect(authStore.getMemberToken()).toBe(left ?? null)
  authStore.logout()
  expect(storageKeys()).toEqual([])
})

test('the acting member’s id ends with their login, though `mid` stays', () => {
  setStorage('mid', 8)
  expect(actingMemberId()).toBeUndefined()
  authStore.loginMember('m')
  expect(actingMemberId()).toBe(8)
  for (const info of [{ id: 9 }, { mid: 9 }, { member_id: 9 }]) {
    authStore.loginMember('m', info)
    expect(actingMemberId()).toBe(9)
  }
})

test('with a full storage a login leaves nobody behind, so that a restart shows no former person', () => {
  authStore.loginMember('former', { id: 1 })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => { throw new Error('full') })
  authStore.loginMember('next', { id: 2 })
  expect(actingMemberId()).toBe(2)
  expect(['memberToken', 'memberInfo', 'token'].map(key => localStorage.getItem(key))).toEqual([null, null, null])
  vi.restoreAllMocks()
})
