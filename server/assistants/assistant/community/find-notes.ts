/** Finds what residents and shops have posted: what is named before all, and what no condition of the question rules out. */
import type { Post } from '../../../messaging/community/tables'
import { cityNameOf, cityOf } from '../../../tools/geography/regions'
import { read, type Said } from '../../../tools/hearing/said'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { type Notices, notices as known } from '../abilities/notices'
import { type Asker, isIn } from '../asker'
import type { Search } from '../hear/search'
import { COMMON } from '../hear/sentence'
import { residents } from '../hear/wishes'
import { commentsOn, jobTypes, noteOfPost, postsMeant } from './notes'

interface Found { posts: Post[]; missing?: string; unmet?: string; /** The only one, which they wrote themselves. */ own?: string }

const postText = ({ title, content, tags, extra = {} }: Post) => [title, content, ...tags, ...Object.values(extra), jobTypes[extra.job_type]].join()
const newest = (posts: Post[]) => posts.sort((a, b) => b.createdAt.localeCompare(a.createdAt))

export function pairsOf(said: string): Set<string> {
  const text = said.replace(/[有没别哪几个]+人|多少人/g, ' ')
  const pairs = Array.from(text, (_, at) => text.slice(at, at + 2))
  return new Set(pairs.filter(pair => pair.length === 2 && !/[ ·的了吗不没有是我你那个这在去来到要能一几多少什么哪里]/.test(pair)))
}

/** How much of the question a post speaks of, with its comments. */
const likenessTo = (pairs: Set<string>, text: string) => [...pairs].filter(pair => text.includes(pair)).length

export function findNotes(asker: Asker, search: Search, notices: Notices): Found {
  const found = findAmong(postsMeant(asker), asker, search, notices)
  if (found.posts.length) return found
  const { posts: [own], unmet } = findAmong(asker.town.posts, asker, search, notices)
  return own && !unmet ? { ...found, own: noteOfPost(own).title } : found
}

/** What a post must be about; words that any post of the kind holds name nothing. */
export function thingsIn(text: string, notices?: Notices): string[] {
  const nouns = wordsIn(text).map(word => word.replace(/^旧(?=..)/, '')).filter(word => isNoun(word) && !COMMON.test(word) && !residents.wishesOf(word).some(wish => wish in known && known[wish as keyof typeof known] === notices))
  // 公交卡 and 橘猫 are two words.
  return nouns.reduce<string[]>((things, noun) => noun.length === 1 && text.includes(`${things.at(-1)}${noun}`) ? [...things.slice(0, -1), `${things.at(-1)}${noun}`] : [...things, noun], [])
}

/** None of these lines names a day that is asked for, and one names another. */
function isOtherDay(lines: string[], { days }: Said): boolean {
  const named = lines.flatMap(line => read(line).days.map(({ ahead }) => ahead))
  return named.length > 0 && !named.some(({ from, to }) => days.some(({ ahead }) => from <= ahead.to && ahead.from <= to))
}

function findAmong(posts: readonly Post[], asker: Asker, { asked, budget = Infinity, without }: Search, notices: Notices): Found {
  const { types, found = [''], isExact, isOfTown, publish } = notices
  const { about: words, days: [day] } = asked.said
  const having = (posts: readonly Post[], words: string[]) => posts.filter(post => words.some(word => (word.length === 1 ? post.title : postText(post)).includes(word)))
  const refused = [...without, ...asked.said.without ? [asked.said.without] : []]
  const all = newest(having(posts, found).filter(post => types.includes(post.type) && !having([post], refused).length))
  const nouns = thingsIn(words, notices).filter(noun => !refused.some(thing => thing.includes(noun)))
  const things = nouns.length ? nouns : found.filter(word => word && words.includes(word))
  const named = having(all, things)
  const fitting = named.length || things.length && isExact ? named : all
  // "一只黄色的小狗" is a dog before all.
  const missing = named.length ? undefined : things.find(thing => thing.length > 1 && !words.includes(`${thing}的`)) ?? things.at(-1)
  if (!fitting.length || missing && publish) return { posts: fitting, missing }
  const city = cityOf(asker.town.shops.find(shop => isIn(shop, asker.district))?.districtCode ?? '')
  const near = fitting.filter(({ districtCode }) => !districtCode || cityOf(districtCode) === city)
  if (!near.length) return { posts: fitting, unmet: `${cityNameOf(city)}这边没有，${cityNameOf(fitting[0].districtCode)}有` }
  // "周日的活动" is none of Saturday's.
  const then = isOfTown && day ? near.filter(post => !isOtherDay([post.title, post.content], asked.said)) : near
  if (!then.length) return { posts: near.filter(post => !noteOfPost(post).isOver), unmet: `${day.ahead.name}的没有` }
  const pairs = pairsOf(words)
  const likeness = new Map(then.map(post => [post, likenessTo(pairs, post.title) + likenessTo(pairs, postText(post) + commentsOn(asker.store, post).map(({ content }) => content).join())]))
  const most = Math.max(...likeness.values())
  // What is over is told only to who names it.
  const meant = then.filter(post => most > 1 ? likeness.get(post)! * 2 > most : !noteOfPost(post).isOver)
  const cheap = meant.filter(post => (noteOfPost(post).price?.[0] ?? 0) <= budget)
  return cheap.length ? { posts: cheap } : { posts: meant, unmet: meant.length ? `${budget}元以下的没有` : undefined }
}
