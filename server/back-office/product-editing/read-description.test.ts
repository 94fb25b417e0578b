import { expect, test } from 'vitest'
import { type Described, readDescription } from './read-description'

test.each<[string, Described]>([
  ['红烧肉，大份38元，小份22元，按份卖', { name: '红烧肉', spec: '大份', price: 38, unit: '份', description: '小份22元' }],
  ['上门保洁，每小时50元，服务范围5公里内', { name: '上门保洁', price: 50, minutes: 60, place: 'home', area: '5公里内' }],
  ['东北大米5kg装45.9元一袋，今年的新米', { name: '东北大米', spec: '5kg', price: 45.9, unit: '袋', description: '今年的新米' }],
  ['红烧肉三十八块五', { name: '红烧肉', price: 38.5 }],
  ['八宝饭 三十八', { name: '八宝饭', price: 38 }],
  ['三鲜豆皮，一百二，五花肉现切', { name: '三鲜豆皮', price: 120, description: '五花肉现切' }],
  ['散养土鸡蛋15枚26.8元', { name: '散养土鸡蛋', spec: '15枚', price: 26.8 }],
  ['肩颈推拿 到店 一个半小时 ¥198', { name: '肩颈推拿', price: 198, minutes: 90, place: 'shop' }],
  ['桂花奶茶大杯18元中杯15元', { name: '桂花奶茶', spec: '大杯', price: 18, description: '中杯15元' }],
  ['一份一品豆腐28', { name: '一品豆腐', price: 28, unit: '份' }],
  ['手工皂', { name: '手工皂' }],
  ['38元', { price: 38 }],
])('%s', (text, described) => {
  expect(readDescription(text)).toEqual(described)
})
