import { expect, test } from 'vitest'
import { isCardNumber, isCreditCode, isIdNumber } from './check-digits'
import { fieldsOn } from './documents'
import { goodsOn } from './goods'
import { level } from './lines'
import type { Corners } from './print'
import { stored } from './stored-lines.fixture'

test.each([
  [isIdNumber, '42990119880520005X'], [isIdNumber, '429901198805200025'], [isCreditCode, '92429901MA4X7K2H16'], [isCardNumber, '6222021800000000010'],
])('%o notices one wrong digit anywhere', (isRight, number) => {
  expect(isRight(number)).toBe(true)
  const wrong = [...number].flatMap((right, at) => [...'0123456789'].filter(digit => digit !== right).map(digit => number.slice(0, at) + digit + number.slice(at + 1)))
  expect(wrong.filter(isRight)).toEqual([])
})

const linesOf = (photo: string) =>
  level(stored[photo].map(([text, sure, ...at]) => ({ text, sure, corners: [0, 2, 4, 6].map(x => ({ x: at[x], y: at[x + 1] })) as Corners })))

test.each([
  ['twoColumns', '地三鲜 26, 水煮牛肉 65, 红烧肉 85, 鱼香肉丝 15, 蒜蓉西兰花 42, 东坡肉 34, 冬瓜排骨汤 43, 干煸四季豆 57.5, 剁椒鱼头 17, 米饭 26, 牛肉粉 8, 口水鸡 51, 老醋花生 54, 拍黄瓜 41, 酱牛肉 18, 酸菜鱼 53'],
  ['twoSizes', ['手撕包菜 52 31', '小炒黄牛肉 24 14', '酸菜鱼 21 13', '蒜蓉西兰花 35 21', '干锅花菜 29 17', '拍黄瓜 46 28'].map(row => row.replace(/(.+) (\d+) (\d+)/, '$1 整份 $2, $1 半份 $3')).join(', ')],
  ['specialOffers', '绿源矿泉水 550ml 25.8, 绿源啤酒 500ml 58.8, 豆瓣酱 500g 47.9, 咸安土鸡蛋 15枚 49.9, 青禾纯牛奶 250ml 55.8, 金龙香皂 115g 27'],
  ['tagsWithCorners', '全脂纯牛奶 45.9, 低温酸奶 6.5, 芝士片 16.8, 黄油 28.5, 淡奶油 19.9, 冰淇淋 5, 速冻水饺 22.9, 手抓饼 15.9'],
  ['closeSizes', ['珍珠奶茶 9 12', '满杯百香果 12 15', '椰果奶茶 9 12', '金桔柠檬 10 13', '红豆奶茶 10 13', '葡萄冰沙 14 18', '布丁奶茶 11 14', '茉莉绿茶 6 8', '芝士绿茶 13 16'].map(row => row.replace(/(.+) (\d+) (\d+)/, '$1 中杯 $2, $1 大杯 $3')).join(', ')],
])('goods on a photo: %s', (photo, goods) => {
  expect(goodsOn(linesOf(photo)).map(({ name, spec, price }) => [name, spec, price].filter(Boolean).join(' ')).join(', ')).toBe(goods)
})

test('a card’s number is whole, though its groups were found one by one', () => {
  expect(fieldsOn(linesOf('cardInGroups'), 'bankcard')).toEqual({ card_number: '6228480612873459012', bank_name: '中国农业银行' })
})

test.each([
  ['¥38.50', 38.5], ['三十八元/份', 38], ['原价48 现价38元', 38], ['38元起', 38],
  // Read so, they may have been anything.
  ['q.8元', undefined], ['¥7q', undefined], ['十二三元', undefined], ['158-258元', undefined], ['时价', undefined],
])('behind a name, %s is the price %s', (text, price) => {
  const at = (left: number, right: number) => [{ x: left, y: 100 }, { x: right, y: 100 }, { x: right, y: 130 }, { x: left, y: 130 }] as Corners
  const [dish] = goodsOn(level([{ text: '红烧肉', sure: 1, corners: at(100, 190) }, { text, sure: 1, corners: at(400, 520) }]))
  expect(dish).toMatchObject({ name: '红烧肉', price })
})
