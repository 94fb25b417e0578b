/** The questions of a sentence that the records answer one by one. */
import { isQuestion, questionsIn } from '../talk/apart'

/** Why they ask: "谁的券没用，我去提醒一下". */
const REASON = /^(?:有个?[^，]{1,6}[想要]|我们?(?:好|要|想|去|再|得|也)|好(?=提醒|通知|准备|安排|补|去|让|叫))/
/** "生意最好的那天来了多少人" asks for the day first. */
const THAT_DAY = /([^，,]*最[^，,的]{1,3})的?那一?天(?=[^，,？?]{3,})/

/** "来了几个，都是谁", "收了几笔，一共多少": the same is asked in more words. */
const SAME = /^(?:都|具体|分别|一共|总共|加起来)?(?:[是有]?(?:谁|哪些|哪[几些]?[个位种张款])|叫什么(?:名字)?|(?:一共|总共|加起来)[是有]?多少钱?)$/

export const plainQuestionsIn = (sentence: string): string[] => questionsIn(sentence.replace(THAT_DAY, '哪天$1，'))
  .map(question => question.split('，').filter((clause, at) => !at || isQuestion(clause) || !REASON.test(clause)).join('，'))
  .reduce<string[]>((all, question) => all.length && SAME.test(question) ? [...all.slice(0, -1), `${all.at(-1)!}，${question}`] : [...all, question], [])
