/**
 * How things stand in the shop's own settings and letters: "生日券提前几天发", "他的伞我回了没".
 * Each is a small table: the words that name it, and what is told of it. A question comes here if it names one and asks how it stands, not how to change it.
 */
import type { Records } from '../ability'
import type { Asked, Question } from '../question'
import { bought } from './bought'
import { links } from './connections'
import { gifts } from './gifts'
import { letters } from './letters'
import { offers } from './offers'
import { opening } from './opening'
import { people } from './people'
import { ownPosts } from './posts'
import type { State } from './state'
import { voice } from './voice'

const all: State[] = [...gifts, ...links, ...letters, ...bought, ...people, ...offers, ...opening, ...voice, ...ownPosts]

/** They want a way, advice or a text; "怎么没同步了" asks how it stands. */
const OTHERWISE = new RegExp([
  '(?:怎么|如何|咋)(?!.{0,14}(?:没|断|不了|不到)|.{0,4}停[了掉]|回复?的)', '(?<!还)能不能', '可不可以', '可以[^，,]{0,4}吗', '(?<!还)能(?!用|登|领)[^，,]{1,12}[吗么不没]$', '(?<!还)能[发贴打开建设]', '要不要(?!钱)|该不该|应该|划[得不算]|值[得不]|合[适算]|好$|好还是|多了$|[不才]亏|几折|会不会(?!影响|自[己动]|晚|响)',
  '帮我|写[个一条句]|想[要让把给]|在哪|什么用|什么意思|最多|退',
].join('|'))
const STANDS = /什么|谁|哪|几|多少|多久|多远|还[能剩在有]|有没有|没有?$|[了着过]没|[吗没不吧]$|怎么|还是|是不是|会不会|要不要钱/

/** What to do afterwards is told with it: "还能问几次，用完了怎么办". */
const AFTER = /[，,][^，,]*怎么办$/

function asksState(words: string): boolean {
  const asked = words.replace(/[\s?？。！!啊呀呢]+$/, '').replace(AFTER, '')
  return STANDS.test(asked) && !OTHERWISE.test(asked)
}

const tell = (asked: Asked) => {
  for (const state of all) {
    const told = state.said.test(asked.said.about) && state.tell(asked)
    if (told) return told
  }
  return undefined
}

/** Whether a question wants to know how one of these things stands. */
export const isOfState = (question: Question): boolean => asksState(question.words) && tell(question) !== undefined

export const states = { states: { answer: asked => tell(asked) ?? '这个店里没有记。' } } satisfies Records
