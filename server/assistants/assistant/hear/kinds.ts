/** What of a sentence may speak of wares, read once: the words for kinds of things, sizes and qualities. */
import { type Measure, measuresIn } from '../../../tools/hearing/measures'
import { isParticular, type Need, needOf } from '../../../tools/hearing/needs'
import { NUMBER } from '../../../tools/hearing/numbers'
import { inFigures, UNIT } from './counts'
import { placed } from './places'

/** A word for a kind of things, and how shops write of it: 剪头 is 剪发. */
export interface Kind {
  word: string
  places: number[]
  found: string[]
  isWork: boolean
}

export interface Sentence {
  text: string
  /** What may still name a ware; all else is blank. */
  rest: string
  kinds: Kind[]
  /** What the whole sentence is about. */
  need?: Need
  measures: Measure[]
}

const blank = (said: string) => ' '.repeat(said.length)
/** A card is no thing that one buys with it: "推拿卡里的钱". What only counts names nothing either. */
const NO_WARE = new RegExp(`[^ ]{1,4}卡(?=里|的?钱|有|还|剩|够|余额|到期|过期)|(?:\\d+|${NUMBER}|几)(?:${UNIT}|[位口]?人|[块元])(?![卡餐])|满\\d+减\\d+|今日(?!花)|比$|[^ 的有]{2}[店馆铺摊](?=$|[ 的有几哪开在])|[开关]门|开着|营业|什么|怎么|哪里|多少|附近|地方|适合|推荐|有没有|可以|今天|明天|现在|周末|晚上|早上|中午|下午|一下|最近|朋友|老人|服务|上门|社区|帖子`, 'g')

/** So many words may make one turn. */
const TURN = 4

/** Part by part, whatever counts stand between: "搞四个小时卫生" is 搞卫生. */
function kindsIn(text: string, rest: string): Kind[] {
  const parts = Array.from(text.matchAll(/[^ 加和跟与再还比]+/g), ({ 0: part, index }) => Array.from(part, (_, at) => index + at).filter(at => rest[at] !== ' '))
  return parts.flatMap(places => {
    const kinds: Kind[] = []
    const words = placed(places.map(at => rest[at]).join(''))
    for (let start = 0; start < words.length; start++) {
      for (let end = Math.min(start + TURN, words.length); end > start; end--) {
        const word = words.slice(start, end).map(({ word }) => word).join('')
        const need = needOf(word)
        // 橙子 is fruit, and still no apple.
        if (!need?.found.length || need.verb !== '找' && isParticular(need, word) || /[店馆房铺]$/.test(word)) continue
        kinds.push({ word, places: places.slice(words[start].at, words[start].at + word.length), found: need.found, isWork: need.verb === '找' })
        start = end - 1
      }
    }
    return kinds
  })
}

/** One sentence is held against what shop after shop sells. */
let last: { sentence: string; heard: Sentence } | undefined

export function hearWares(sentence: string, need?: Need): Sentence {
  if (last?.sentence !== sentence || last.heard.need !== need) last = { sentence, heard: heardIn(sentence, need) }
  return last.heard
}

function heardIn(sentence: string, need?: Need): Sentence {
  const text = inFigures(sentence)
  const rest = text.replace(NO_WARE, blank)
  return { text, rest, need, kinds: kindsIn(text, rest), measures: measuresIn(text) }
}
