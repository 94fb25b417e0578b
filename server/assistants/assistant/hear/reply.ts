/** The questions of one sentence, and how each is answered with yes or no: "买得到吗" by 买得到 or 买不到. */

const ASKS = /(?:[吗么不没吧呢]|没有|多少)$|(.)[没不]\1|哪|谁|几[个点位时天次](?![^ ]*的$)|多少|[多几]久|多大|什么|怎么|还是/
/** Has no subject of its own: "加多少钱", "收钱不". */
const BARE = /^(?:[再还又另外那给是加要收洗修做]|一[次下个节位杯份天]|的话|大概|另外)*(?:多少钱?|钱|收费|免费|[多几]久|多长时间)(?:[吗不没呢]|时间|[弄做搞修]?[好完])*$/

export const isAsking = (text: string): boolean => ASKS.test(text)

/** What is said before a question belongs to it, and what comes after the last one, too: "能去吗，六个月了". */
export function questionsIn(text: string): string[] {
  const questions: string[] = []
  let before: string[] = []
  for (const part of text.split(' ')) {
    before.push(part)
    if (!ASKS.test(part)) continue
    questions.push([...questions.length && BARE.test(part) ? [questions.at(-1)!] : [], ...before].join(' '))
    before = []
  }
  return questions.length ? [...questions.slice(0, -1), [questions.at(-1)!, ...before].join(' ')] : [text]
}

export interface Reply { yes: string; no: string; /** Asks what has to be done or paid, not what is possible. */ isNeed?: true }

const turns: [asked: RegExp, reply: (said: string[]) => Reply][] = [
  [/(.)得(到|了|成|下|完|起|进去|来|动)/, ([verb, end]) => ({ yes: `${verb}得${end}`, no: `${verb}不${end}` })],
  [/来得及|赶得上/, () => ({ yes: '来得及', no: '来不及' })],
  [/免费[^ ]*[吗不没]$/, () => ({ yes: '能免费', no: '不免费了' })],
  [/(?:要|收|给|加|花)[^ ]{0,5}(?:钱|费)/, () => ({ yes: '要', no: '不要钱', isNeed: true })],
  [/要不要|用不用|需不需要/, () => ({ yes: '要', no: '不用', isNeed: true })],
  [/能不能|可不可以|行不行|能[^ ]*(?:[吗不没]|没有)$|可以[^ ]*[吗不没]$|行[吗不]$|还能/, () => ({ yes: '能', no: '不能' })],
  [/[要用](?=[^ ]*[吗不没]$)/, () => ({ yes: '要', no: '不用', isNeed: true })],
  [/够/, () => ({ yes: '够', no: '不够' })],
  [/([赔送收管给接卖换退洗保])不\1/, ([verb]) => ({ yes: verb, no: `不${verb}` })],
  [/([赔送收管接卖换退洗保])[^ ]{0,6}[吗不]$/, ([verb]) => ({ yes: verb, no: `不${verb}` })],
  [/有没有|有[^ ]*(?:[吗不没]|没有)$|还有/, () => ({ yes: '有', no: '没有' })],
  [/开[门着][^ ]*(?:[吗不没了吧]|没有)$|开不开/, () => ({ yes: '开着', no: '不开' })],
]

/** Nothing where something else than yes or no is wanted. */
export function replyTo(text: string): Reply | undefined {
  const question = text.split(' ').findLast(part => ASKS.test(part)) ?? text
  if (/多少|几[个点位时天次]|哪|谁|什么|怎么|多久|多大|还是/.test(question)) return undefined
  for (const [asked, reply] of turns) {
    const [found, ...said] = asked.exec(question) ?? []
    if (found) return reply(said)
  }
  return undefined
}
