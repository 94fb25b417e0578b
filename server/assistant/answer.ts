/** From a question to its answer, and to what the conversation remembers of it. */
import type { ChatSuggestion } from '../../src/types/chat'
import type { Post, Product, ServicePost, Shop } from '../town'
import type { Asker } from './asker'
import { compare, tellFact, tellGoods } from './facts'
import { find } from './find'
import { districtNamed, shopsNamed } from './names'
import { recommend } from './recommend'
import type { Search } from './sentence'
import { chat } from './small-talk'
import { asks, type Offer } from './suggestions'
import { understand, type Memory, type Thing } from './understand'

export interface Answer {
  text: string
  shops?: Shop[]
  products?: Product[]
  services?: ServicePost[]
  posts?: Post[]
  offers?: Offer[]
  /** The phone shows three of them. */
  suggestions: ChatSuggestion[]
}

export interface Conversation extends Memory {
  turn: number
  /** All that the running search has shown. */
  seen: Thing[]
}

export const newConversation = (): Conversation => ({ turn: 0, shown: [], seen: [] })

const remember = (conversation: Conversation, learned: Partial<Conversation>) => Object.assign(conversation, learned)

/** Nobody asks more in one sentence. */
const LONGEST = 200

export function answer(asker: Asker, question: string, conversation: Conversation): Answer {
  const { town } = asker.store
  const text = question.slice(0, LONGEST)
  conversation.turn++
  const [named, ...others] = shopsNamed(town, text)
  if (others.length) {
    const shops = [named, ...others].map(({ shop }) => shop)
    remember(conversation, { shown: thingsOf('shops', shops) })
    return compare(shops, asker)
  }

  const region = named ? undefined : districtNamed(town, text)
  const isLandmark = ['附近', '旁边', '周边'].some(word => text.includes(`${named?.called}${word}`))
  const wish = understand(text.replace(named?.called ?? region?.called ?? '', ' '), conversation, isLandmark ? undefined : named?.shop.id)
  if (wish.is === 'talk') return chat(wish.talk, asker.now, conversation.turn)
  if (wish.is === 'fact') {
    remember(conversation, { focus: wish.of, fact: wish.fact })
    return tellFact(asker, wish) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [asks('附近有什么好吃的')] }
  }
  // After talk of one shop, "有蛋糕吗" asks that shop first.
  const { focus } = conversation
  const there = focus?.list === 'shops' && /^有/.test(text) ? tellGoods(asker, focus.id, wish.search) : undefined
  return there ?? lookFor(asker, { ...wish.search, district: region?.district ?? wish.search.district }, wish.more, conversation)
}

function lookFor(asker: Asker, search: Search, more: boolean, conversation: Conversation): Answer {
  const there = { ...asker, district: search.district ?? asker.district }
  const finding = find(there, search, more ? conversation.seen : [])
  const found = recommend({ asker: there, search, finding, more, turn: conversation.turn })
  const { offers, shops, products, services, posts } = found
  const cards = [thingsOf('products', products), thingsOf('shops', shops), thingsOf('services', services), thingsOf('posts', posts)]
  remember(conversation, {
    search,
    shown: cards.find(({ length }) => length) ?? conversation.shown,
    seen: [...more ? conversation.seen : [], ...cards.flat(), ...thingsOf('coupons', offers)],
    focus: undefined,
    fact: undefined,
  })
  return found
}

const thingsOf = (list: Thing['list'], rows: { id: number }[] = []): Thing[] => rows.map(({ id }) => ({ list, id }))
