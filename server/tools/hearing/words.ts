/** Cuts what somebody says into words. */
import { createRequire } from 'node:module'
import type { Jieba } from '@node-rs/jieba'

const load = createRequire(import.meta.url)

/** Nobody asks more in one sentence, and others wait while it is heard. */
export const LONGEST = 200

/** Slips of the keyboard, other signs of the same sound. Both assistants mend them before anybody hears what was meant. */
const slips: [slip: RegExp, meant: string][] = [
  [/(?<=[惠金扣减领]|[这那]张)卷(?!子|发)/g, '券'], [/(?<=[差好])平(?!台|[价时均])/g, '评'], [/师[付父]/g, '师傅'], [/鸡旦/g, '鸡蛋'], [/帐(?=[单号户])|(?<=[到付结])帐/g, '账'], [/冲(?=值|了?\d)/g, '充'],
]

export const mended = (text: string): string => slips.reduce((told, [slip, meant]) => told.replace(slip, meant), text)

/** Everyday, local and long-winded forms, and the usual ones. */
const usual: [form: RegExp, usual: string][] = [
  [/[\s，。！？、,.!?~～…“”"'’：:；;（）()]+/g, ' '],
  // A greeting goes before the question.
  [/^ ?(?:你好|您好|早上好|中午好|下午好|晚上好|早安|老板娘?|小管家|在吗|请问|哈喽|hello|hi)[呀啊]? ?(?=\S{3})/, ''],
  [/有[冇莫]得|有冇|有木有|有得(?=[吗么])/g, '有没有'], [/冇得|冇|没得|木有|莫得/g, '没有'], [/咋个?样/g, '怎么样'], [/咋个?|怎样(?=[^的])|怎麽|肿么/g, '怎么'], [/啥子|啥|么子|么事|神马/g, '什么'],
  [/哪儿|哪块|哪哈|哪个地方|哪个?位置|何处/g, '哪里'], [/哪个(?=[修会能帮])/g, '谁'], [/为(?:什么|何)|为么/g, '为什么'],
  [/小朋友|小孩子?|孩子|宝宝|娃娃|娃儿?|伢子?|崽崽?|小家伙/g, '小孩'], [/俺们?|咱们?/g, '我'], [/屋里头?|屋头|家里头/g, '家里'], [/老[公婆伴]|媳妇儿?|爱人|对象/g, '爱人'],
  [/今儿个?|今日/g, '今天'], [/昨儿个?|昨日/g, '昨天'], [/明儿个?|明日/g, '明天'], [/(?<=[去到回].{1,4}的)车(?=$|[ 几多什])/g, '班车'], [/狗(?:狗|子|崽)/g, '狗'], [/猫(?:咪|猫|崽)/g, '猫'], [/(?<=[要能得练等].{0,3})好久(?=$| )/g, '多久'], [/几多|好多(?=钱)|(?<=[收要花得])好多(?=$| )/g, '多少'], [/看哈子|看[一哈]哈/g, '看看'], [/(?<=\S)一哈/g, '一下'], [/最好(?=[有在是能不别带离靠])/g, '希望'], [/花(?=[\d一二两三四五六七八九十百]+(?:来|多)?[块元])/g, '用'], [/(?<=[直老在断])流水/g, '漏水'], [/二手(?=[^ 的])/g, '二手 '], [/早点(?=[来到去回送睡开弄搞]|过来)/g, '早些'], [/(?<=[门杆板架皮砖盖头扣])掉了/g, '坏了'], [/礼拜/g, '星期'], [/借条/g, '欠条'], [/星期天/g, '星期日'],
  [/儿童(?!节)/g, '小孩'], [/(?<![个位两三四五六])大人(?!民)/g, '成人'], [/犬/g, '狗'],
  [/恰(?=[饭粉面火个点什])/g, '吃'], [/(?<=[去哪里块儿])耍/g, '玩'], [/(?<=[想要])克(?=[过吃玩哪买])/g, '去'], [/过早滴/g, '过早'], [/过生(?!日|活|病|意)/g, '过生日'], [/滴(?=$| )/g, '的'], [/哒(?=$| )/g, '了'], [/(?<=\S) ?[嘞咧哟噻哈撒喽噢哦呀啊嘛呐](?=$| )/g, ''],
  [/跑腿费|外送费/g, '配送费'], [/(?:不[能要想]|别|莫)要?太(?=\S)/g, '不太'], [/莫(?=[放加超太要去吃])/g, '别'],
]

/** "剪个头发", "买条裙子" and "吃碗面" without what counts them. */
const COUNTED = /(?<=[买吃喝找做修洗剪换订搬学烫染理配请装擦卖办开发加改写点借租捡收])(?:了?点儿?|些|一下|[一两]?(?:个|条|双|副|包(?!场)|袋|桶|瓶|件|台|把|份|束|张|杯|碗|顿|套|盒|斤|只|辆|部|盆|本|块|壶))(?=\p{Script=Han})(?!人|多|月|好|就|到|了|小时|星期)/gu

const MOST = 20_000
/** A question is held against thousands of goods, and each time the same words are looked up. */
export function remembering<Found>(find: (text: string) => Found, most = MOST) {
  const known = new Map<string, Found>()
  return (text: string): Found => {
    if (known.has(text)) return known.get(text)!
    const found = find(text)
    if (known.size >= most) known.clear()
    known.set(text, found)
    return found
  }
}

/** In everyday words, with what counts them. */
export const usually = remembering(text => usual.reduce((told, [form, plain]) => told.replace(form, plain), mended(text.toLowerCase())).trim())

export const plainly = (text: string): string => usually(text).replace(COUNTED, '').trim()

export const listed = (words: string): string[] => words.split(/[\s/|]+/).filter(Boolean)

interface Dictionary { cutter: Jieba; /** Said in any talk, whatever it is about. */ everyday: Set<string> }
let known: Dictionary | undefined

/** It takes a moment to load: whoever never asks anything, such as a test, never waits for it. */
function dictionary(): Dictionary {
  if (!known) {
    const { Jieba } = load('@node-rs/jieba') as typeof import('@node-rs/jieba')
    const { dict } = load('@node-rs/jieba/dict.js') as { dict: Buffer }
    // Each line holds a word and how often it is used: a thousand times is often.
    known = { cutter: Jieba.withDict(dict), everyday: new Set(Array.from(dict.toString().matchAll(/^(\S+) \d{4,} /gm), ([, word]) => word)) }
  }
  return known
}

/** Without blanks; numbers and letters stay together. */
export const wordsIn = (text: string): string[] => dictionary().cutter.cut(text, false).filter(word => word.trim())

/** Isn't said in any talk, whatever it is about. */
export const isRare = (word: string): boolean => word.length > 1 && !/^[\d一二两三四五六七八九十百]/.test(word) && !dictionary().everyday.has(word)

const kindOf = remembering(word => dictionary().cutter.tag(word, false)[0]?.tag ?? '')
/** Names or does something: "了", "已经" and "三个" don't; 米 is no measure here. */
export const isTelling = (word: string): boolean => /^[nvaijlzx]/.test(kindOf(word)) || word === '米'
export const isNoun = (word: string): boolean => /^n/.test(kindOf(word))

/** 李建国, 陈老师 */
export const isPerson = (word: string): boolean => word.length > 1 && /^nr/.test(kindOf(word))

const SURNAMES = '张王李赵刘陈杨黄周吴徐孙朱胡高林何郭马罗宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武乔贺赖龚文'
/** 张姐, 老王, 陈先生: whoever that is. */
export const STRANGER = new RegExp(`[老小阿][${SURNAMES}](?![客序])|[${SURNAMES}](?:姐|哥|叔|姨|阿姨|婆婆|爷爷|奶奶|老师|老板|总|先生|女士|小姐)`)

const FAMILY_NAMES = '王李张刘陈杨赵吴徐孙朱胡郭罗郑梁谢宋唐韩冯邓曹彭曾萧蔡潘袁吕魏蒋'
const ENDS_NAME = /^[^的了过是在有和快最]$/
/** 周姐, and 张三, whom the dictionary has as two words; "哪张快到期" names nobody. */
export function personIn(text: string): string | undefined {
  const words = wordsIn(text)
  const at = words.findIndex((word, i) => word.length === 1 && FAMILY_NAMES.includes(word) && ENDS_NAME.test(words[i + 1]) && !/[哪那这几\d一两三]$/.test(words[i - 1]))
  return STRANGER.exec(text.replace(/总(?=[共计数额])/g, ' '))?.[0] ?? (at < 0 ? undefined : words[at] + words[at + 1])
}

/** Tells how something is: 新鲜. */
export const isQuality = (word: string): boolean => /^a/.test(kindOf(word))

interface Meant<Meaning> { word: string; means: Meaning }
/** So many words may make one turn. */
const TURN = 4

/** A table of words and turns, each with what it means. */
export class Glossary<Meaning> {
  readonly #meanings = new Map<string, Meaning>()

  /** Of a word that stands in two rows the first holds. */
  constructor(rows: Iterable<readonly [Meaning, string[]]>) {
    for (const [means, words] of rows) {
      for (const word of words.map(word => plainly(word).replaceAll(' ', ''))) if (!this.#meanings.has(word)) this.#meanings.set(word, means)
    }
  }

  get(word: string): Meaning | undefined {
    return this.#meanings.get(plainly(word))
  }

  /** The longest turns that these words hold, side by side. */
  in(words: string[]): Meant<Meaning>[] {
    for (let start = 0; start < words.length; start++) {
      for (let end = Math.min(start + TURN, words.length); end > start; end--) {
        const word = words.slice(start, end).join('')
        const means = this.#meanings.get(word)
        if (means !== undefined) return [{ word, means }, ...this.in(words.slice(end))]
      }
    }
    return []
  }
}
