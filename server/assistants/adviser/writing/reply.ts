/** Whom a merchant answers, of those who wrote to the shop or of it. */
import { firstSentence } from '../../../core/text'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { nearest } from '../../assistant/find/line-that-answers'
import { questionOf } from '../../assistant/hear/question'
import { productsNamed } from '../people-and-goods'
import { openTalks, textOf } from '../tables/letters'
import { nameIn, peopleIn, type Whose } from '../tables/whose'
import { wantsAnswer } from './clauses'

/** What one says to so many points, or to a message: who asks for goods hears whether they are there. */
function usualFor({ store, shop }: Whose, text: string, score?: number): string {
  if (score !== undefined) return score > 4 ? `谢谢您的好评。“${firstSentence(text)}”，看到您喜欢，我们很高兴，等您再来` : `${score < 4 ? '对不起，这次没让您满意' : '谢谢您特意告诉我们'}。“${firstSentence(text)}”，我们听进去了，下次来再看看`
  const [goods] = productsNamed(store, shop, text)?.rows ?? []
  return /谢/.test(text) ? '不客气，有空再来' : goods?.onSale && goods.stock !== 0 ? `您问的${goods.name}有货，来拿就行` : '您的消息收到了，__（怎么答他）'
}

/** So much of the question a review must tell, where nothing was told. */
const LEAST = 0.2

/** Who wrote what was told last, or the one whom they name; nothing where they want no reply. `said` is the question as it was put. */
export function letterFor(whose: Whose, question: string, told: string, said = question): { to: string; usual: string } | undefined {
  if (!wantsAnswer(said)) return undefined
  const { store, shop } = whose
  // "那条评价", "她发的消息"
  const isReview = /评/.test(question + told)
  const all = [
    ...isReview ? [] : openTalks(whose).map(talk => ({ memberId: talk.memberId, text: textOf(talk), usual: usualFor(whose, textOf(talk)) })),
    ...store.all(reviews, ofShop(shop.id), { order: '-createdAt' }).map(({ memberId, content, score }) => ({ memberId, text: content, usual: usualFor(whose, content, score) })),
  ]
  const [named, spokenOf] = [question, told].map(text => peopleIn(whose, text).flatMap(({ rows }) => rows))
  const of = (people: typeof named) => all.filter(({ memberId }) => people.includes(memberId))
  const wasTold = ({ text }: typeof all[number]) => told.includes(text.replace(/。$/, ''))
  const [meant = all] = [of(named).filter(wasTold), of(named), all.filter(wasTold), of(spokenOf)].filter(({ length }) => length)
  // "橙子茶那条好评" is known by its words.
  const [like] = nearest(meant.map(({ text }) => ({ text, from: 'intro' as const })), questionOf(question), [], meant === all ? LEAST : 0)
  const one = meant.find(({ text }) => text === like?.text)
  return one && { to: nameIn(whose, one), usual: one.usual }
}
