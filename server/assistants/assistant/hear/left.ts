/** What of a question an answer doesn't speak of, so that it can say so: "更衣室店里没写". */
import { amenities, facts, orders } from '../../../tools/hearing/conditions'
import { isParticular, type Need, needOf, vocabulary } from '../../../tools/hearing/needs'
import { Reading } from '../../../tools/hearing/reading'
import { read } from '../../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import { isSubject, type Topic } from '../find/meanings'

/** Who asks, for whom, when and where they are: no shop writes of it. */
const STORY = /^(?:.*(?:爱人|妈|爸|爷|奶|婆|公|哥|姐|弟|妹|孩|友|同[事学]|老[师板人]|师傅|阿姨|姑娘|男|女)家?|.*[天点月周号]|.*[块元]钱?|家里|手机|新鲜|时间|时候|地方|东西|事情|问题|附近|店里?|商家|价格|价钱|多长|小时|分钟|服务|效果|质量|手艺|态度|人|钱|话|次|起来|一起|自己|大家|个人|位[子置]|.+[上里边站旁]|老式|铺子|金毛|泰迪|大人|.*班|能.|单间|本地|城区|电话|名字|办法|样子|情况|课程?|饭店|餐馆)$/

/** "卖花" speaks of flowers. */
const isCalledSo = (need: Need | undefined, word: string) => need !== undefined && [word, word.replace(/^[卖买做修吃喝洗]/, '')].some(said => needOf(said) === need)

/** Who brings all that is needed has a mop. */
const isBrought = (word: string, told: string) => needOf(word)?.name === '日用品' && /用品|工具/.test(told)

/** Half of a word said otherwise is enough: 停车位 is told by "可停车". */
function speaksOf(told: string, word: string): boolean {
  const halves = word.length > 2 ? Array.from(word.slice(1), (_, at) => word.slice(at, at + 2)) : []
  return [word.replace(/(?<=.)[子片]$/, ''), ...halves].some(part => told.includes(part))
}

/** The shop has it by another name: a 钟点工 does 保洁, and 水果茶 is 果茶. */
const toldOtherwise = (clause: string, told: string) => vocabulary().in(wordsIn(clause))
  .filter(({ means }) => means.found.some(known => told.includes(known))).map(({ word }) => word)

export function leftOver(clause: string, lines: string, { need, topics = [] }: { need?: Need; topics?: Topic[] } = {}): string[] {
  const told = plainly(lines)
  const others = toldOtherwise(clause, told)
  const answered = topics.filter(isSubject).filter(topic => topic.told({ text: told, from: 'intro' }))
  const isTold = (word: string) => others.some(other => other.includes(word)) || speaksOf(told, word) || isBrought(word, told)
    || answered.some(({ said }) => said.test(word))
  // What they look for was found.
  const isFound = (word: string) => need && (isCalledSo(need, word) && !isParticular(need, word) || amenities.get(word))
  const isThing = (word: string) => word.length > 1 && isNoun(word) && !STORY.test(word) && !facts.get(word) && !orders.get(word)
  return new Reading(read(clause).about).left().filter(word => isThing(word) && !isTold(word) && !isFound(word))
}
