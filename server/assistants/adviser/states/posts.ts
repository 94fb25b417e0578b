/** What the shop posted in the community, jobs and promotions, with all that stands there: "招店员那个帖子多少人看了". */
import { posts } from '../../../messaging/community/tables'
import { commentsOn, noteOfPost } from '../../assistant/community/notes'
import { answerClauses } from '../../assistant/community/verdict'
import type { Asked } from '../question'
import type { State } from './state'

/** So many letters in a row of its title name it. */
const NAMES = 4
const SEEN = /[看浏][了览过]?/

function tellPost({ store, shop: { id: shopId }, said }: Asked): string | undefined {
  const { about } = said
  const parts = Array.from(about, (_, at) => about.slice(at, at + NAMES)).filter(({ length }) => length === NAMES)
  const post = store.all(posts, { shopId, status: 1 }, { order: '-createdAt' }).find(({ title }) => parts.some(part => title.includes(part)))
  if (!post) return undefined
  const clauses = about.split(/[ ，,]+/).filter(Boolean).map(clause => ({ ...said, about: clause }))
  const seen = clauses.some(clause => SEEN.test(clause.about)) ? `${post.viewCount}人看过。` : ''
  const told = answerClauses(noteOfPost(post, commentsOn(store, post)), clauses.filter(clause => !SEEN.test(clause.about)))
  return seen || told ? `${seen}${told}（“${post.title}”）。` : undefined
}

export const ownPosts: State[] = [{ said: /帖子?|招|套餐/, tell: tellPost }]
