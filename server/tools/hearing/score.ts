/** A score on a scale of five: "四点五分", "四星以上", "4.5分以上". */
import { numberOf } from './numbers'
import { TAKEN } from './period'

/** "四星以上的火锅"; of "4.5分" `plainly` leaves "4 5分". */
export const STARS = /([1-5](?:[. ]\d)?|[一二三四五])颗?[星分]以上的?/

const SPOKEN = '[1-5一二三四五]点[\\d一二三四五六七八九](?![\\d十点])'
/** It sounds like an hour, but no clock has such a minute without 零. */
const LIKE_CLOCK = new RegExp(`${SPOKEN}(?=分|星|以上|以下|$|[^\\p{Script=Han}])|(?<=(?:评分|打分|评价)[^ ]{0,5})${SPOKEN}`, 'u')

export function scoreIn(text: string): number | undefined {
  const [spoken] = LIKE_CLOCK.exec(text) ?? []
  if (spoken) return Number(spoken.split('点').map(numberOf).join('.'))
  const [, stars] = STARS.exec(text) ?? []
  return stars ? numberOf(stars.replace(' ', '.')) : undefined
}

export const withoutScore = (text: string): string => text.replace(LIKE_CLOCK, said => TAKEN.repeat(said.length))
