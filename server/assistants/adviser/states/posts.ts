/** What the shop posted in the community, jobs and promotions, with all that stands there: "招店员那个帖子多少人看了". */
import { commentsOn, noteOfPost } from '../../assistant/community/notes'
import { answerClauses } from '../../assistant/community/verdict'
import { postNamed } from '../named'
import type { Asked } from '../question'
import type { State } from './state'

const SEEN = /[看浏][了览过]?/

/**
 * The view count is answered here and the other clauses go to answerClauses. If neither yields
 * anything, the question is left alone.
 */
function tellPost({ store, shop, said }: Asked): string | undefined {
  const post = postNamed(store, shop, said.about)?.post
  if (!post) return undefined
  // Cut at spaces and commas, so that each clause is judged by itself and the one about views can
  // be taken out before the rest is answered.
  const clauses = said.about.split(/[ ，,]+/).filter(Boolean).map(clause => ({ ...said, about: clause }))
  const seen = clauses.some(clause => SEEN.test(clause.about)) ? `${post.viewCount}人看过。` : ''
  const told = answerClauses(noteOfPost(post, commentsOn(store, post)), clauses.filter(clause => !SEEN.test(clause.about)))
  return seen || told ? `${seen}${told}（“${post.title}”）。` : undefined
}

export const ownPosts: State[] = [{ said: /帖子?|招|套餐/, tell: tellPost }]
