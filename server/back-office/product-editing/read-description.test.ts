import { expect, test } from 'vitest'
import { type Described, readDescription } from './read-description'

test.each<[string, Described]>([
  ['红烧肉，大份38元，小份22元，按份卖', { name: '红烧肉', spec: '大份', price: 38, unit: '份', sizes: [{ name: '大份', price: 38 }, { name: '小份', price: 22 }] }],
  ['上门保洁，每小时50元，服务范围5公里内', { name: '上门保洁', price: 50, minutes: 60, place: 'home', area: '5公里内' }],
  ['东北大米5kg装45.9元一袋，今年的新米', { name: '东北大米', spec: '5kg', price: 45.9, unit: '袋', description: '今年的新米' }],
  ['红烧肉三十八块五', { name: '红烧肉', price: 38.5 }],
  ['八宝饭 三十八', { name: '八宝饭', price: 38 }],
  ['三鲜豆皮，一百二，五花肉现切', { name: '三鲜豆皮', price: 120, description: '五花肉现切' }],
  ['散养土鸡蛋15枚26.8元', { name: '散养土鸡蛋', spec: '15枚', price: 26.8 }],
  ['肩颈推拿 到店 一个半小时 ¥198', { name: '肩颈推拿', price: 198, minutes: 90, place: 'shop' }],
  ['桂花奶茶大杯18元中杯15元', { name: '桂花奶茶', spec: '大杯', price: 18, sizes: [{ name: '大杯', price: 18 }, { name: '中杯', price: 15 }] }],
  ['一份一品豆腐28', { name: '一品豆腐', price: 28, unit: '份' }],
  ['手工皂', { name: '手工皂' }],
  ['38元', { price: 38 }],
  ['购物卡面值100元卖95元', { name: '购物卡面值100元', price: 95 }],
  ['馒头三块钱两个', { name: '馒头', price: 3, spec: '两个' }],
  ['沃柑十块三斤', { name: '沃柑', price: 10, spec: '三斤' }],
  ['带鱼五块二十条', { name: '带鱼', price: 5, spec: '二十条' }],
  ['茶叶一斤装300元', { name: '茶叶', price: 300, spec: '一斤装' }],
  ['沃柑六块五一斤，十块钱两斤', { name: '沃柑', price: 6.5, unit: '斤', description: '十块钱两斤' }],
  ['八角25元一包', { name: '八角', price: 25, unit: '包' }],
  ['三毛鸭脖28元一份', { name: '三毛鸭脖', price: 28, unit: '份' }],
])('%s', (text, described) => {
  expect(readDescription(text)).toEqual(described)
})

test.each<[string, number, string]>([
  ['六块五一斤', 6.5, '斤'], ['五块八一斤', 5.8, '斤'], ['六块一斤', 6, '斤'], ['6块5一斤', 6.5, '斤'], ['块八一斤', 1.8, '斤'], ['十块三一斤', 10.3, '斤'],
  ['八毛一斤', 0.8, '斤'], ['一毛五一根', 0.15, '根'], ['两块三毛五一盒', 2.35, '盒'], ['5毛钱一个', 0.5, '个'], ['一块二一把', 1.2, '把'], ['两块五一块', 2.5, '块'],
  ['四十五一斤', 45, '斤'], ['二十一斤', 20, '斤'], ['一百二一条', 120, '条'], ['6.5一斤', 6.5, '斤'], ['6.5/斤', 6.5, '斤'], ['一斤六块五', 6.5, '斤'], ['一箱48', 48, '箱'],
])('a price for one piece: %s', (said, price, unit) => {
  for (const text of [`沃柑${said}`, `沃柑，${said}`]) expect(readDescription(text)).toEqual({ name: '沃柑', price, unit })
})
