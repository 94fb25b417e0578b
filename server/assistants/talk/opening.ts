/** What stands before a question and isn't asked: thanks, a change of subject, and that they were misunderstood. */

/** "好的谢谢，那发多少钱的合适" */
const KIND = '那?就?不[搞弄]了|好的?|行|嗯+|哦+|噢|ok|可以|没事|知道了|明白了?|算了|好?吧|不错|(?:好的?)?多?谢谢?(?:你|您|啦|了)?'
const ASIDE = new RegExp(`^(?:(?:${KIND})[啊呀吧嘞哈了]*(?:[，,。.！!～~\\s]+|(?=那|对了)))+(?=[^\\s，,。！!]{2})(?!谢)`, 'i')
/** "对了昨天收了多少" speaks of something else. */
const ANEW = /^(?:对了|另外|还有(?:个|一?件)事|再问(?:一下|你|个)|换个(?:问题|话题)|顺便问(?:一下)?)[，,。\s]*/
/** "不是今天，是这个月", "都不是，就是问…" */
const REFUSED = /^(?:不对|错了|都?不是)(?:(?:说|问|要|指)?([^，,。]{1,12}?))?[，,。\s]+(?=.)|^(?:别|不要|不用)([^，,。]{1,12}?)[，,。\s]+(?=(?:换|要|改))/
/** "我是说小满的卡里", "我问打几折" */
const MEANT = /^(?:我|就|是|只|那|都|想)*(?:说|问|讲|指|想知道)的?(?:是|就是)?[，,]?(?=.)|^(?:就?是|换成|改成)(?!不是|否|谁|什么|哪)/

/** "我问价格，不是问卖了几份", "我说满减，不要半价了，减多少合适": what they didn't mean may come later. */
const NOT_THAT = /[，,\s]+(?:而?不是(?:问|说|指|讲)?([^，,。]{1,12})(?<![吗么呢])|不要([^，,。]{1,8})了)(?=[，,]|$)/
/** "她是夸我们，你写错了，重新写", "改一下，是初一到初三": that it was wrong, and no word of what is meant. */
const WRONG = /(?:^|[，,。\s]+)(?:你?(?:写|说|弄|搞|听|理解)错了?|改一?下)(?=[，,。\s]|$)|[，,。\s]+你?(?:重新|重|再)写(?:一[下条个遍])?$/g

/** "那怎么只发给会员", not "那个" */
const THEN = /^那(?:么|就)?(?![个条张位天些里家种款样次边笔份几一两]|不)/

export interface Opened {
  /** What they ask, without it. */
  text: string
  isAnew: boolean
  /** They say again what they meant, */
  isMeant: boolean
  /** and what they didn't mean. */
  refused?: string
}

export function opened(said: string): Opened {
  const kind = said.trim().replace(ASIDE, '')
  const plain = kind.replace(ANEW, '')
  const told = plain.replace(WRONG, '').replace(/^[，,。\s]+/, '') || plain
  const [, one, other] = REFUSED.exec(told) ?? []
  const rest = told.replace(REFUSED, '')
  const isMeant = rest !== plain || MEANT.test(rest)
  const [notThat = '', thing, way] = isMeant ? NOT_THAT.exec(rest) ?? [] : []
  const text = rest.replace(notThat, '').replace(MEANT, '').replace(THEN, '')
  return { text, isAnew: plain !== kind, isMeant, refused: one || other || thing || way }
}
