/** Festivals as people call them. */
import { festivals as known } from '../../../core/calendar'

/** Where it isn't the calendar's own name without its last character. */
const called: [said: RegExp, name: string][] = [
  [/过年|年货|大年|团年|初[一二三四五六七八]/, '春节'], [/跨年/, '元旦'], [/三八|女神节/, '妇女节'], [/五一/, '劳动节'], [/十月一|(?<!双)十一(?!月|点|[块元个号日])/, '国庆节'], [/六一/, '儿童节'], [/平安夜/, '圣诞节'],
]

/** The one that somebody names, near or not. */
export const festivalIn = (words: string): string | undefined =>
  called.find(([said]) => said.test(words))?.[1] ?? known.find(name => words.includes(name.replace(/节$/, '')))
