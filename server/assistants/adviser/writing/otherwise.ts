/** A text that was just written for them, otherwise. Each clause of what they say next changes it: by what they add or leave out, by another day or price, or how it sounds. */
import { firstSentence } from '../../../core/text'
import { NUMBER } from '../../../tools/hearing/numbers'
import { isQuestion } from '../../talk/apart'
import { type Names, partsIn, replaced } from '../../talk/parts'
import type { Turn } from '../../talk/turn'
import { nexts } from '../next'
import type { Question } from '../question'
import { namesIn, SOURCE } from '../talk-names'
import { withFields } from './fields'
import { isOfText, NOD, SHORTER, toThem, wantsText } from './told'

const SENDING = '长按这段话复制。发给一位客人：在商户中心点“客户消息”，点开他，粘贴就能发；发给会员：打开“生意Marrowind”→“标签”→“精准营销”；发朋友圈和微信群，直接粘贴。'
const CHANGING = '语气我改不了，只能写短些，或者加上你说的话：比如“加上第二杯半价”。别的照着改一改就能发。'

/** One that can be sent ends with the shop's name; what one may say stands in quotes. */
const TEXTS = [/^()([^]*?)(——.*)/, /^([^]*?“)([^”]{8,}[。！？])(”.*)/]
const GAP = /__（[^）]*）/
const GREETING = /^[^。！：]{0,20}(?:您好|各位客人|招人)[！：，]|^[^。！]{2,4}快乐！/
const SORRY = /(?:^[^，。]{0,4})?(?:实在)?(?:不好意思|对不起|抱歉)/
/** How it ends, whatever is added to it. */
const ENDING = /(?:有空过来坐坐，)?(?:等您来！)?$|想来的打电话或到店里聊。$/

/** What follows belongs to it: "改成 九点", "加一句：送葱". */
const LEADS = /(?<=[改换]成|就[写说]|(?:^|[，,。\s])(?:那|再|也|还)*(?:加|写|带)(?:上|个?一?句))[：:，,\s]+/g
/** "前面加一句 好消息", "加个开头" */
const AT_FRONT = /^(?:在|再)?(?:(?:前面|开头|抬头)(?:再|也)?[加写](?:上|个?一?句)?|[加写](?:上|个|一个)?(?:开头|抬头))/
/** "你就写：新米到了" says all of it anew, and so does who corrects what it is about: "不是口味，是路上送碎了". */
const ANEW = /^(?:你|那)*就[写说]|^写(?:完整|全|详细|清楚)[一点些]*[:：]|^不是/
/** "再加一句…", "说周末加了人手", "价钱没写啊" */
const ADDS = /^(?:那|再|也|还|就|要|记得|最后|后面|把)*(?:(?:加|写|带|提|补)(?:上|个?一?[句下]|点)|说|讲)(?:说|是|一[下声])?|^.{0,4}没[写说提][啊呀呢]*$|^是(?=.{2})/
const BEHIND = /(?:这些话?|这句话?)?也?(?:[写加带放说讲提](?:进去|上去?|一[下哈]))[咧哈吧啊]*$/
const UNWANTED = [/^(?:去掉|删掉|删了|不要|别[写提说]|莫[写提说])[“"]?(.{1,12}?)[”"]?(?:[一两三四五]?个字|这?个词|这?一?句)?$/, /^把?(?:那个|那句)?[“"]?(.{1,12}?)[”"]?(?:[一两三四五]?个字|这?个词|这?一?句)?(?:去掉|删掉|删了|不要[了写]?|莫写|别写|不写)$/]
/** "改成九点半" */
const OTHER = /^[改换]成(.+)$/
const HOUR = new RegExp(`${NUMBER}点(?:半|${NUMBER}分?)?`)
const PRICE = /(?<!\d)\d+(?:\.\d+)?(?=[元块]|一?[斤个份杯盒袋只篮])/g

type Whose = Pick<Question, 'store' | 'shop'>

export function written(asked: Whose, said: string, talk: Turn[]): string | undefined {
  const last = talk.findLast(({ answer }) => answer !== SENDING && answer !== CHANGING)
  // A review that was told is no text of theirs.
  if (last?.answer.endsWith(SOURCE)) return undefined
  const [, before, text, after] = TEXTS.map(one => one.exec(last?.answer ?? '')).find(Boolean) ?? []
  if (!text) return undefined
  const [next] = nexts.hear(said).wishes
  if (next?.name === 'send') return SENDING
  const changed = otherwise(asked, withFields(asked, said, text), text, next?.name === 'text')
  return changed && (changed === CHANGING ? changed : `${before.replace(/^没听准，按“[^”]*”答：/, '')}${changed}${after.replace(/\n空着的[^]*/, '')}`)
}

function otherwise(asked: Whose, said: string, text: string, isOfIt: boolean): string | undefined {
  // "把39改成35", "不是初六是初八"
  const [, former = '', other = ''] = /^(?:把|不是)?(.+?)(?:[改换]成|[，,\s]*是)([^，,\s]+)$/.exec(said) ?? []
  const named = former.replace(/^(?:(?:前面|后面|里面)的?|[那这]一?句)+/, '')
  if (named && text.includes(named)) return text.replaceAll(named, other)
  const clauses = said.replace(LEADS, '').split(/[，,。；;！!\s]+/).filter(clause => clause && !NOD.test(clause))
  const isChange = clauses.some(clause => isOfText(clause) || [AT_FRONT, ANEW, ADDS, BEHIND, OTHER, SHORTER, ...UNWANTED].some(way => way.test(clause)))
  if (wantsText(said) || clauses.some(isQuestion) || !isOfIt && !isChange && !GAP.test(text)) return undefined

  let [greeting = ''] = GREETING.exec(text) ?? []
  const [ending] = ENDING.exec(text)!
  let body = text.slice(greeting.length, text.length - ending.length)
  const [front, more]: string[][] = [[], []]
  let [place, end] = [more, ending]
  for (const clause of clauses) {
    const unwanted = UNWANTED.map(way => way.exec(clause)?.[1]).find(Boolean)
    const instead = OTHER.exec(clause)?.[1]
    if (AT_FRONT.test(clause)) place = front
    if (ANEW.test(clause)) body = SORRY.test(said) ? '' : SORRY.exec(body)?.[0].concat('，') ?? ''
    const added = toThem(clause.replace(AT_FRONT, '').replace(ANEW, '').replace(ADDS, '').replace(BEHIND, ''))
    if (unwanted) [body, end] = [body, end].map(part => part.replaceAll(unwanted, '').replace('：：', '：').replace(/，+(?=。)/, '').replace(/^[！。]$/, ''))
    else if (instead) body = replacedIn(body, instead, namesIn(asked))
    else if (SHORTER.test(clause)) {
      // What they told goes last.
      if (!end && !greeting) body = `${firstSentence(body)}。`
      else if (!end) greeting = ''
      end = ''
    } else if (added && !/^(?:不是|[别莫])/.test(clause) && !isOfText(added)) place.push(added)
  }
  const told = more.join('，')
  const whole = GAP.test(body) && told ? body.replace(GAP, told) : `${body}${told && `${told}。`}`
  const changed = `${greeting}${front.map(first => `${first}，`).join('')}${whole}${end}`
  return changed === text ? CHANGING : changed
}

/** In place of what is like it: an hour, a name, a price. What has no like in it takes the place of what was said last. */
function replacedIn(text: string, other: string, names: Names): string {
  // "今天晚上六点" stays this evening.
  if (HOUR.test(text) && HOUR.exec(other)?.[0] === other) return text.replace(HOUR, other)
  if (/^\d/.test(other) && text.match(PRICE)?.length === 1) return text.replace(PRICE, parseFloat(other).toString())
  const parts = partsIn(other, names)
  return parts.length ? replaced(text, parts, names) : text.replace(/[^，：。]+。$/, `${other}。`)
}
