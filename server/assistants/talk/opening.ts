/** What stands before a question and isn't asked: thanks, a change of subject, and that they were misunderstood. */

/** "好的谢谢，那发多少钱的合适" */
const KIND = '好的?|行|嗯+|哦+|噢|ok|可以|没事|知道了|明白了?|算了|好?吧|不错|(?:好的?)?多?谢谢?(?:你|您|啦|了)?'
const ASIDE = new RegExp(`^(?:(?:${KIND})[啊呀吧嘞哈了]*(?:[，,。.！!～~\\s]+|(?=那|对了)))+(?=[^\\s，,。！!]{2})(?!谢)`, 'i')
/** "对了昨天收了多少" speaks of something else. */
const ANEW = /^(?:对了|另外|还有(?:个|一?件)事|再问(?:一下|你|个)|换个(?:问题|话题)|顺便问(?:一下)?)[，,。\s]*/
/** "不是今天，是这个月", "都不是，就是问…" */
const REFUSED = /^(?:不对|错了|都?不是)(?:(?:说|问|要|指)?([^，,。]{1,12}?))?[，,。\s]+(?=.)|^(?:别|不要|不用)([^，,。]{1,12}?)[，,。\s]+(?=(?:换|要|改))/
/** "我是说小满的卡里", "我问打几折" */
const MEANT = /^(?:我|就|是|只|那|都|想)*(?:说|问|讲|指|想知道)的?(?:是|就是)?[，,]?(?=.)|^(?:就?是|换成|改成)(?!不是|否|谁|什么|哪)/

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
  const [, one, other] = REFUSED.exec(plain) ?? []
  const rest = plain.replace(REFUSED, '')
  const text = rest.replace(MEANT, '').replace(THEN, '')
  return { text, isAnew: plain !== kind, isMeant: rest !== plain || MEANT.test(rest), refused: one || other }
}
