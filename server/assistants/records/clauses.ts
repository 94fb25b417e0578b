/** Cuts what somebody says into its questions: "哪款走得最好，还剩多少" are two, "这个月入会的，有几个用了券" is one. */

const BREAK = /[\s，,。？?！!；;…]+/

const ASKS = /多少|几多|好多|几(?![天个点][^，,]{0,2}[前里以]|乎)|谁|哪|(?<!没)什么|么事|啥|为何|怎|咋|如何|(.)[不没冇]\1|有没|是不是|还是|[吗么没冇不呢吧]$|没有$|冇得$|多久|占比|^(?:列|查|看)|最[^，,]{1,8}(?:[两三四五六七八九十\d]+|那)[款个位名张种样](?:人|会员|客人|商品)?$/
/** "领了几张用了几张" and "线上单几多线下收款几多" are two without a comma. */
const AND = /(?<=[了过](?:几|多少)[^，,了过]{0,4})(?=[^，,几][了过](?:几|多少))|(?<=[^，,]{3}(?:多少|几多))(?=[^，,几多]{3,8}(?:多少|几多)$|[^，,几多]{3,8}(?:多少|几多)[，,])/
/** Says more of what was just asked. */
const GOES_ON = /^(?:比|跟|和|与|还是|对比|(?:.{0,4}的)?差[了别]?(?:多少|几|好多)|相差|[还又]?[多少高低贵][了出]?(?:多少|几|好多))/
const EXCEPTS = /^(?:不算|不要|不含|除|莫算|别算|刨)|(?:不算|莫算|别算|除外|也算|算上|不计|不要)(?:进去|在内)?$/

/** An end that they only tell: "27号到期，用了多少张" asks for no day. */
const ENDS = /(?:(?:\d+|[一二三四五六七八九十]+)月)?(?:\d+|[一二三四五六七八九十]+)[号日](?:就|要|快)?(?:到期|过期|截止|结束)了?(?=[，,])/

/** What to do then is told with it: "还能问几次，用完了怎么办". */
const AFTERWARDS = /(?<=.)[，,](?:[^，,]{0,8}怎么办|(?:用完|没|不够)了[^，,]{0,6}[买充加])[?？]?$/
/** "有的话来买东西了吗" */
const IF = /^(?:如果|要是)?(?:有|没有?)的话/

/** Why they ask: "谁的券没用，我去提醒一下". */
const REASON = /^(?:有个?[^，]{1,6}[想要]|我们?(?:好|要|想|去|再|得|也)|好(?=提醒|通知|准备|安排|补|去|让|叫))/

/** "生意最好的那天来了多少人" asks for the day first. */
const THAT_DAY = /([^，,]*最[^，,的]{1,3})的?那一?天(?=[^，,？?]{3,})/

/** Others wait while each is answered: whoever tells a long story asks at its end. */
const QUESTIONS = 4

/** Each with all clauses that belong to it. */
export function questionsIn(sentence: string): string[] {
  const all = sentence.replace(AFTERWARDS, '').replace(ENDS, '').replace(THAT_DAY, '哪天$1，').split(BREAK).flatMap(part => part.split(AND)).map(clause => clause.replace(IF, '')).filter(Boolean)
  const last = all.findLastIndex(clause => ASKS.test(clause))
  const clauses = all.filter((clause, at) => last < 0 || at <= last || !REASON.test(clause))
  return clauses.reduce<string[]>((questions, clause, at) => {
    const before = questions.at(-1)
    // What comes after the last question, or before the first, belongs to it.
    const isOwn = before !== undefined && ASKS.test(before) && at <= last && !GOES_ON.test(clause) && !EXCEPTS.test(clause)
    return before === undefined || isOwn ? [...questions, clause] : [...questions.slice(0, -1), `${before}，${clause}`]
  }, []).slice(-QUESTIONS)
}
