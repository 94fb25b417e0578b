/*
 * Checks how texts scanned at a counter are sorted into staff, payment or unknown, with
 * `town.example` as the payment host.
 */
import { expect, test } from 'vitest'
import { readPaymentCode } from './read-payment-code'

/**
 * Arrays are compared in order, and the reader filters its own list, so wechat comes first
 * whichever parameter leads the link.
 */
const both = ['wechat', 'alipay']

test.each<[string, object]>([
  ['dyfo://pay?business_id=12&methods=wechat', { shop: '12', methods: ['wechat'] }],
  ['dyfo://member/join?business_id=7', { shop: '7', methods: both }],
  ['dyfo://pay', { type: 'payment', shop: undefined }],
  ['https://town.example/pay/34?wxmch=1', { shop: '34', methods: ['wechat'] }],
  ['https://town.example/pay/34?wxmch=1&alimch=2', { shop: '34', methods: both }],
  ['https://elsewhere.example/pay/34', { type: 'unknown' }],
  ['88', { shop: '88', methods: both }],
  ['https://town.example/staff/BS_a1b2c3?from=poster', { type: 'staff', code: 'BS_a1b2c3' }],
  ['BS_A1B2C3D4', { type: 'staff', code: 'BS_A1B2C3D4' }],
  ['BS_a1b2c3d4e', { type: 'unknown' }],
])('%s', (text, code) => expect(readPaymentCode(text, 'town.example')).toMatchObject(code))
