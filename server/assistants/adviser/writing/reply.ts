/** A reply to what a customer wrote to the shop or of it, with their own words in it. */
import { firstSentence } from '../../../core/text'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { nearest } from '../../assistant/find/line-that-answers'
import { questionOf } from '../../assistant/hear/question'
import { openTalks, textOf } from '../tables/letters'
import { nameIn, peopleIn, type Whose } from '../tables/whose'
import { toldIn, wantsText } from './told'

const WANTED = /(?:帮|替|给)我?.{0,12}回(?!头|来|访|购)|[帮给写编].{0,6}回复|回[他她]?一?[个句条下声](?!头)|[怎咋]么?回(?:[他她]|人家)/

/** How one thanks for so many points, or for a message, and what one says to it. */
const phrasesFor = (score?: number): { opening: string; ending: string } =>
  score === undefined ? { opening: '您的消息收到了', ending: '这就给您看看' }
    : score > 4 ? { opening: '谢谢您的好评', ending: '看到您喜欢，我们很高兴，等您再来' }
      : { opening: score < 4 ? '对不起，这次没让您满意' : '谢谢您特意告诉我们', ending: '我们听进去了，下次来再看看' }

/** "帮我回她留好了" */
const SAYS = /回[他她](?!一?[个句条下哈]|们|的|那|[^，]{0,2}评价?$)(?:说)?(.{2,})$/

/** So much of the question a review must speak of. */
const LEAST = 1

/** Of what was told last, or what the one whom they name wrote; nothing where they want no reply. */
export function replyTo(whose: Whose, question: string, told: string): string | undefined {
  if (!WANTED.test(question) && !(wantsText(question) && /没回/.test(question))) return undefined
  const { store, shop } = whose
  const ids = peopleIn(whose, question).flatMap(({ rows }) => rows)
  const written = [
    ...store.all(reviews, ofShop(shop.id), { order: '-createdAt' }).map(({ memberId, content, score }) => ({ memberId, text: content, ...phrasesFor(score) })),
    ...openTalks(whose).map(talk => ({ memberId: talk.memberId, text: textOf(talk), ...phrasesFor() })),
  ]
  const toldOf = peopleIn(whose, told).flatMap(({ rows }) => rows)
  const of = (people: typeof ids) => written.filter(({ memberId }) => people.includes(memberId))
  const meant = ids.length ? of(ids) : [written.filter(({ text }) => told.includes(text.replace(/。$/, ''))), of(toldOf)].find(({ length }) => length)
  // "橙子茶那条好评" is known by its words.
  const [like] = nearest((meant ?? written).map(({ text }) => ({ text, from: 'intro' as const })), questionOf(question), 1, meant ? 0 : LEAST)
  const one = written.find(({ text }) => text === like?.text)
  // "老陈那条嫌杯子小，帮我回一句" says which one is meant, not what to answer.
  const isWhich = (clause: string) => peopleIn(whose, clause).length > 0 || /那[条个]|没回|回一?[下个句条声]$|^[^就说]{1,12}[说嫌]/.test(clause)
  const clauses = question.split(/[，,。\s]+/).filter(clause => !isWhich(clause))
  const answer = SAYS.exec(clauses.at(-1) ?? '')?.[1] ?? toldIn(clauses.join('，'))
  return one && `${nameIn(whose, one)}您好！${answer || `${one.opening}。“${firstSentence(one.text)}”，${one.ending}`}。——${shop.name}`
}
