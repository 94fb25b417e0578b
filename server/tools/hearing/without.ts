/** What they want none of, in their words: "除了奶茶", "不要烧烤", "抹茶的不算". */
import { TAKEN } from './period'

/** Where the words end that are left out: "除了周杰谁最多". */
const THEN = `(?=的?[，, ${TAKEN}]|还[有约订买去点要能]|谁|收|花(?=[在了掉钱多得过最])|消费|哪|别的|其[他它]|最|(?<!外)卖|一共|总共|都|什么|呢|$)`
const END = '(?=[ ，,。了啊呀吧]|$)'

const EXCEPT = new RegExp([
  // Who is allergic to it wants none of it.
  `对([^ ，,。${TAKEN}]{1,6}?)过敏`, '(鸡?蛋|花生|坚果|牛?奶|海鲜|虾|芒果)过敏', '没有?(鸡?蛋|花生|坚果|牛?奶|海鲜|虾|芒果|肉|香菜)的',
  `(?:除[了开掉去]|去掉|[扣减][掉除去]|(?<![算含包])不(?:要?算|含|包括)|[抛刨][开去])([^ ，,。${TAKEN}]{1,60}?)(?:以外的?|之外的?|外(?!卖)|${THEN})`,
  `([^ ，,。的${TAKEN}]{1,6})以外的?`,
  // "小丸子不算", "搬家那次除外"; "五星的不用管", "火锅就算了"
  `([^ ，,。的${TAKEN}]{1,8}?)(?:的|[那这][个家次笔回])?(?:不算|不计|别算|不要算|除外|去掉|扣[掉除])(?:在内|进去|了)?${END}`,
  `([^ ，,。的${TAKEN}]{1,8}?)的?(?<![就我])(?:不用|不|别)[管看理](?=[ ，,。]|$)`,
  `(?<=^|[ ，,。${TAKEN}])([^ ，,。的不没我是也${TAKEN}]{1,6})的?就算了`,
].join('|'))

/** "不想吃", "别推荐": what follows is what they don't like. */
const DISLIKED = /(?:(?<![要想能去吃喝买看])不(?:(?:想|要|能|爱|喜欢)?(?:再)?[吃喝去]|想?要)|(?<![分特个])别(?:给我|再)?(?=[吃喝去推]))(?:推荐|推(?!送|销))?((?!推|荐)[^ ，,。的了吗么不]{1,6})/

const firstOf = (found: RegExpExecArray | null) => found?.slice(1).find(Boolean)

/** What is left out, and the sentence without these words. */
export function withoutIn(said: string): { without?: string; rest: string } {
  // "它不是卖得最好的吗" says that it is.
  const text = said.replace(/(?<!是)不是(?=[^ ，,。]*吗)/, '是的')
  const except = EXCEPT.exec(text)
  if (!except) return { without: firstOf(DISLIKED.exec(text)), rest: text }
  return { without: firstOf(except), rest: text.replace(except[0], TAKEN.repeat(except[0].length)) }
}
