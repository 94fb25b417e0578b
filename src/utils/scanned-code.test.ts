import { expect, test } from 'vitest'
import { readScannedCode } from './scanned-code'

const shop = 'https://town.test/#/pages/mall/business-detail?id=9&business_id=9'

test.each([
  // Payment
  ['dyfo://pay?business_id=88&methods=wechat', { type: 'payment', merchantId: '88' }],
  ['dyfo://pay', { type: 'unknown' }],
  ['dyfo://member/join?business_id=7', { type: 'join', merchantId: '7' }],
  ['https://town.test/#/pages/member/join-preview?business_id=7', { type: 'join', merchantId: '7' }],
  ['https://a.test/pay/7', { type: 'payment', merchantId: '7' }],
  ['https://a.test/pay/7?business_id=8', { type: 'payment', merchantId: '8' }],
  ['https://QULPEX.test/x', { type: 'payment' }],
  ['https://a.test/s/5?from=alipay', { type: 'payment' }],
  // Staff
  ['https://a.test/staff/AB_12?to=/pay/7', { type: 'staff', code: 'AB_12' }],
  ['a.test/staff/AB_12', { type: 'unknown' }],
  // Shops and products
  ['https://a.test/s/15?x=1', { type: 'merchant', merchantId: '15' }],
  ['https://a.test/s/abc', {}],
  ['merchant_15', { type: 'merchant', merchantId: '15' }],
  ['merchant_', {}],
  ['12345', { type: 'merchant', merchantId: '12345' }],
  ['http://a.test/p/12/34', { type: 'product', merchantId: '12', productId: '34' }],
  ['http://a.test/p/12', {}],
  ['product_12_34', { type: 'product', merchantId: '12', productId: '34' }],
  ['product_12', {}],
  // Invitations
  [`${shop}&invite_code=V000001&page=card-shop`, { type: 'invitation', inviteCode: 'V000001', merchantId: '9', page: 'card-shop' }],
  [`${shop}&invite_code=V000001`, { type: 'invitation', inviteCode: 'V000001', merchantId: '9' }],
  ['invite_code=abc&page=../settings', { type: 'invitation', inviteCode: 'abc' }],
  ['invite=abc', {}],
  // The app's own links
  ['https://town.test/#/pages/chat/chat?scene=V000001%2C9&page=card-shop', { type: 'invitation', inviteCode: 'V000001', merchantId: '9', page: 'card-shop' }],
  ['https://town.test/#/pages/chat/chat?scene=V000001%2C9', { type: 'invitation', inviteCode: 'V000001', merchantId: '9' }],
  [shop, { type: 'merchant', merchantId: '9' }],
  ['https://town.test/#/pages/mall/product-food?id=3&merchantId=9', { type: 'product', merchantId: '9', productId: '3' }],
  ['https://town.test/#/pages/settings/index', { type: 'url' }],
  // What others print
  ['javascript:alert(1)', { type: 'unknown' }],
  ['dyfo://page/pages/nowhere', { type: 'unknown' }],
  ['WIFI:S:home;P:1234;;', { type: 'unknown' }],
  ['x'.repeat(7000), { type: 'unknown' }],
])('%.60s', (text, expected) => {
  expect(readScannedCode(text)).toEqual(expected)
})
