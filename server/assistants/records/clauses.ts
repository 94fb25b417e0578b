/** The questions of a sentence without what they only tell: no figure is looked up for that. */
import { asks, questionsIn } from '../talk/apart'

/** "27号到期，用了多少张" asks for no day. */
const ENDS = /(?:(?:\d+|[一二三四五六七八九十]+)月)?(?:\d+|[一二三四五六七八九十]+)[号日](?:就|要|快)?(?:到期|过期|截止|结束)了?(?=[，,])/
/** "有的话来买东西了吗" */
const IF = /(?<=^|[，,])(?:如果|要是)?(?:有|没有?)的话/g
/** Why they ask: "谁的券没用，我去提醒一下". */
const REASON = /^(?:有个?[^，]{1,6}[想要]|我们?(?:好|要|想|去|再|得|也)|好(?=提醒|通知|准备|安排|补|去|让|叫))/
/** "生意最好的那天来了多少人" asks for the day first. */
const THAT_DAY = /([^，,]*最[^，,的]{1,3})的?那一?天(?=[^，,？?]{3,})/

/** "来了几个，都是谁", "收了几笔，一共多少": the same is asked in more words. */
const SAME = /^(?:都|具体|分别|一共|总共|加起来)?(?:[是有]?(?:谁|哪些|哪[几些]?[个位种张款])|叫什么(?:名字)?|(?:一共|总共|加起来)[是有]?多少钱?)$/

export const plainQuestionsIn = (sentence: string): string[] => questionsIn(sentence.replace(ENDS, '').replace(THAT_DAY, '哪天$1，').replace(IF, ''))
  .map(question => question.split('，').filter((clause, at) => !at || asks(clause) || !REASON.test(clause)).join('，'))
  .reduce<string[]>((all, question) => all.length && SAME.test(question) ? [...all.slice(0, -1), `${all.at(-1)!}，${question}`] : [...all, question], [])
