/** Cuts what somebody says into its questions: "哪款走得最好，还剩多少" are two, "这个月入会的，有几个用了券" is one. */

const BREAK = /[\s，,。？?！!；;…]+/

const ASKS = /多少|几多|好多|(?<!才[^，,]{0,4})几(?![天个点][^，,]{0,2}[前里以]|乎)|谁|哪|(?<!没)什么|么事|啥|为何|怎|咋|如何|(.)[不没冇]\1|有没|是不是|还是(?!.{1,4}点半?$)|[写编拟][一几两]?[个条句段篇份]|^(?:再|帮我)?给[他她]们?[^，,]*[发写]|[吗么没冇不呢吧]$|没有$|冇得$|多久|占比|^(?:我?想)?(?:列|查|看)|最[^，,]{1,8}(?:[两三四五六七八九十\d]+|那)[款个位名张种样](?:人|会员|客人|商品)?$/
/** "领了几张用了几张" and "线上单几多线下收款几多" are two without a comma. */
const AND = /(?<=[了过](?:几|多少)[^，,了过]{0,4})(?=[^，,几][了过](?:几|多少))|(?<=[^，,]{3}(?:多少|几多))(?=[^，,几多]{3,8}(?:多少|几多)$)/
/** "客人老问为什么" asks nothing. */
const TOLD = /(?:客人|顾客|有人|他们?)[^，,]{0,4}(?:问|说)/
export const isQuestion = (clause: string): boolean => ASKS.test(clause) && !TOLD.test(clause)

/** Says more of what was just asked. */
const GOES_ON = /^(?:比|跟|和|与|还是|对比|(?:.{0,4}的)?差[了别]?(?:多少|几|好多)|相差|[还又]?[多少高低贵][了出]?(?:多少|几|好多))/
const EXCEPTS = /^(?:不算|不要|不含|除|莫算|别算|刨)|(?:不算|莫算|别算|除外|也算|算上|不计|不要)(?:进去|在内)?$/

/** Others wait while each is answered: whoever tells a long story asks at its end. */
const QUESTIONS = 4

/** What is told in sentences of its own before a question says nothing of what they ask: "昨天又忙到半夜！做了几单". */
export function withoutStory(said: string): string {
  const sentences = said.split(/(?<=[。！!…\n]+)(?![。！!…\n])/)
  const first = sentences.findIndex(isQuestion)
  return first > 0 ? sentences.slice(first).join('') : said
}

export const clausesIn = (sentence: string) => sentence.split(BREAK).flatMap(part => part.split(AND)).filter(Boolean)

/** Each with all clauses that belong to it. */
export function questionsIn(sentence: string): string[] {
  const clauses = clausesIn(sentence)
  if (!clauses.length) return [sentence]
  const last = clauses.findLastIndex(isQuestion)
  return clauses.reduce<string[]>((questions, clause, at) => {
    const before = questions.at(-1)
    // What comes after the last question, or before the first, belongs to it.
    const isOwn = before !== undefined && before.split('，').some(isQuestion) && at <= last && !GOES_ON.test(clause) && !EXCEPTS.test(clause)
    return before === undefined || isOwn ? [...questions, clause] : [...questions.slice(0, -1), `${before}，${clause}`]
  }, []).slice(-QUESTIONS)
}
