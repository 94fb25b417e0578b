/** What a text says beyond its facts: a figure, a phone number or a gift that nobody named. Whoever reads it would hold the shop to it. */
import { NUMBER, numberOf } from '../hearing/numbers'

const ANY = new RegExp(NUMBER, 'g')
/** "三五好友" is no figure, "三折" is. */
const FIGURE = new RegExp(`\\d+(?:\\.\\d+)?[千万]?|${NUMBER}(?=[元块折]|分钟|小时|公里)|(?<=[送减返])${NUMBER}`, 'g')
const GIFTS = ['免费', '半价', '包邮', '赠', '买一送']
/** A sign that stood for a phone number which isn't there. */
const LOST = /〔/
/** 22:00 is ten in the evening, too. */
const EVENING = /(?<!\d)(1[3-9]|2[0-4]):/g

export function isTrue(text: string, facts: string): boolean {
  const known = new Set([...Array.from(facts.matchAll(ANY), ([figure]) => numberOf(figure)), ...Array.from(facts.matchAll(EVENING), ([, hour]) => Number(hour) - 12)])
  return !LOST.test(text) && GIFTS.every(gift => !text.includes(gift) || facts.includes(gift))
    && Array.from(text.matchAll(FIGURE), ([figure]) => numberOf(figure)).every(figure => known.has(figure))
}
