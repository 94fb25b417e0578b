/** From a question to its answer, and to what the conversation remembers of it. */
import { clockText } from '../../src/utils/format'
import type { Post, Product, ServicePost, Shop } from '../town'
import type { Asker } from './asker'
import { compare, tellFact } from './facts'
import { find } from './find'
import { shopsNamed } from './names'
import { recommend } from './recommend'
import { talkAbout, type SmallTalk } from './small-talk'
import { asks, type Offer, type Suggestion } from './suggestions'
import { understand, type Memory, type Thing } from './understand'

export interface Answer {
  text: string
  shops?: Shop[]
  products?: Product[]
  services?: ServicePost[]
  posts?: Post[]
  offers?: Offer[]
  /** The phone shows three of them. */
  suggestions: Suggestion[]
}

export interface Conversation extends Memory {
  turn: number
  /** All that the running search has shown. */
  seen: Thing[]
}

export const newConversation = (): Conversation => ({ turn: 0, shown: [], seen: [] })

/** Nobody asks more in one sentence. */
const LONGEST = 200

export function answer(asker: Asker, question: string, conversation: Conversation): Answer {
  const text = question.slice(0, LONGEST)
  const turn = conversation.turn++
  const [named, ...others] = shopsNamed(asker.store.town, text)
  if (others.length) {
    const compared = compare([named, ...others].map(({ shop }) => shop), asker)
    conversation.shown = thingsIn(compared)
    return compared
  }

  const wish = understand(named ? text.replace(named.called, ' ') : text, conversation, named?.shop.id)
  if (wish.is === 'talk') return talk(wish.talk, asker.now, turn)
  if (wish.is === 'fact') {
    Object.assign(conversation, { focus: wish.of, fact: wish.fact })
    return tellFact(asker, wish) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [asks('附近有什么好吃的')] }
  }

  const { search, more } = wish
  const finding = find(asker, search, more ? conversation.seen : [])
  const found = recommend({ asker, search, finding, more, turn })
  const shown = thingsIn(found)
  const seen = more ? [...conversation.seen, ...shown] : shown
  Object.assign(conversation, { search, shown: shown.length ? shown : conversation.shown, seen, focus: undefined, fact: undefined })
  return found
}

function thingsIn({ offers, shops, products, services, posts }: Answer): Thing[] {
  const things = (list: Thing['list'], rows: { id: number }[] = []) => rows.map(({ id }) => ({ list, id }))
  return [things('coupons', offers), things('products', products), things('shops', shops), things('services', services), things('posts', posts)]
    .find(({ length }) => length) ?? []
}

function talk(topic: SmallTalk, now: Date, turn: number): Answer {
  const { answers, suggestions = [] } = talkAbout(topic)
  const hour = now.getHours()
  const greeting = hour < 5 ? '这么晚还没睡呀' : hour < 11 ? '早上好' : hour < 13 ? '中午好' : hour < 18 ? '下午好' : '晚上好'
  const today = `${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}，${clockText(now)}`
  return { text: answers[turn % answers.length].replace('{greeting}', greeting).replace('{now}', today), suggestions }
}
