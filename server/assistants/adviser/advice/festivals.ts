/** Festivals, guests and the weather as people call them, and what the shop sells for them. */
import type { Product } from '../../../catalog/products/tables'
import { comingDays, festivals as known } from '../../../core/calendar'
import { numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'
import { onShelf } from './usual'

/** Where it isn't the calendar's own name without its last character. */
const called: [said: RegExp, name: string][] = [
  [/过年|拜个?年|年货|大年|团年|初[一二三四五六七八]/, '春节'], [/跨年/, '元旦'], [/三八|女神节/, '妇女节'], [/五一/, '劳动节'], [/十月一/, '国庆节'], [/六一/, '儿童节'], [/(?<!双)十一(?!月|点|[块元个号日])/, '国庆节'], [/双11/, '双十一'], [/平安夜/, '圣诞节'],
  // Of these the calendar has no days.
  ...['冬至', '清明', '腊八', '小年', '除夕', '母亲节', '父亲节', '双十二', '立冬', '小满', '立秋', '三伏', '开学', '毕业季', '升学宴', '520'].map((name): [RegExp, string] => [new RegExp(name), name]),
]

/** The one that somebody names, near or not. */
export const festivalIn = (words: string): string | undefined =>
  called.find(([said]) => said.test(words))?.[1] ?? known.find(name => words.includes(name.replace(/节$/, '')))

/** Who comes, as they say themselves or as the festival has them. */
const guests: [said: RegExp, guests: string][] = [
  [/小朋友|孩子|小孩|伢|儿童|六一/, '带小朋友来的'], [/老人|老年|重阳/, '老人家'], [/老师|教师/, '当老师的'], [/学生|开学|高考|中考|毕业|升学|考试/, '学生'], [/母亲|妈妈/, '带妈妈来的'], [/父亲|爸爸/, '带爸爸来的'],
  [/女|三八/, '女客人'], [/情人|七夕|520|情侣/, '两个人一起来的'], [/春节|过年|中秋|元宵|端午|国庆|五一|劳动节/, '一家人来的'], [/圣诞|平安夜|元旦|跨年/, '和朋友一起来的'],
]
export const guestsIn = (words: string) => guests.find(([said]) => said.test(words))?.[1]

const weathers: [said: RegExp, told: string][] = [[/雪/, '下雪了'], [/雨/, '下雨天'], [/降温|冷(?!清)|冬天/, '天冷了'], [/天气?[很太好]?热|热(?=$|[，,。])|高温|夏天|三伏/, '天热了'], [/春天/, '春天来了'], [/秋天/, '秋天到了']]
export const weatherIn = (said: string) => weathers.find(([weather]) => weather.test(said))?.[1]

/** What people want when it is hot or cold, and which goods are of that kind. */
const seasons: [said: RegExp, wanted: string, goods: RegExp][] = [
  [/冬(?!至)|冷(?!清|门|饮)|降温|下雪|热饮|暖|热[的乎]/, '天冷要热的、暖身的', /奶茶|厚乳|姜|红枣|热|汤|锅/],
  [/夏|热(?!干|门|卖|销|饮|闹)|三伏|冰|凉|清爽/, '天热要清爽、冰的', /柠檬|橙|柚|瓜|冰|凉|鲜果/],
]
const seasonIn = (said: string) => seasons.find(([season]) => season.test(said))
export const wantedIn = (said: string) => seasonIn(said)?.[1]

/** What the shop sells for the season that they name, the best first. */
export function inSeason(asked: Question, said: string): Product[] {
  const [, , goods] = seasonIn(said) ?? []
  return goods ? onShelf(asked).filter(({ name, description }) => goods.test(name + description)) : []
}

/** What is told of the days until then: of the one that is named, of a month's, or of the next for which there is still time. */
export function tellDays(words: string): string {
  const days = comingDays()
  const name = festivalIn(words)
  const month = /([\d一二三四五六七八九十]+)月/.exec(words)?.[1]
  const isMeant = (day: typeof days[number]) => month ? Number(day.day.slice(5, 7)) === numberOf(month) : day.daysLeft > 2
  const near = name ? days.filter(day => day.name === name) : days.filter(isMeant).slice(0, 2)
  if (name && !near.length) return known.includes(name) ? `${name}还早，提前半个月准备就来得及。` : ''
  const told = near.map(({ name, daysLeft }) => daysLeft ? `${name}还有${daysLeft}天` : `今天就是${name}`)
  return told.length ? `${told.join('，')}。` : ''
}
