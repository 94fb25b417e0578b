/** What customers wrote of the shop. */
import { dayOf } from '../../../core/town-time'
import { ofShop, type Review, reviews as records } from '../../../messaging/reviews/tables'
import { numberOf } from '../../../tools/hearing/numbers'
import { dayText } from '../../records/aims'
import { source } from '../../records/source'
import type { Trait } from '../../records/table'
import { untilNow } from '../../records/when'
import { during, nameIn, peopleIn, type Whose } from './whose'

/**
 * The highest score that still counts as poor. 差评 takes 3 and below and 好评 everything above, so
 * the two never overlap.
 */
const POOR = 3

/** What customers write about, in their words. */
const topics: [said: RegExp, written: RegExp, called: string][] = [
  [/等(?=[得了的]|太|久)|慢|快不快|排队/, /等|慢|排队|久/, '等得久'], [/甜/, /甜|糖/, '甜'], [/太?贵|价钱/, /贵|价|实惠|便宜/, '价钱'], [/服务|态度|店员/, /服务|态度|热情|耐心|店员/, '服务'],
  [/味道|好[吃喝]|难[吃喝]|口味/, /味|好[吃喝]|难[吃喝]/, '味道'], [/卫生|干净|脏|头发/, /干净|卫生|脏|头发/, '卫生'], [/环境|吵|隔音/, /环境|吵|隔音|安静/, '环境'], [/分量|量少|杯子小/, /分量|量[少小大]|小了/, '分量'],
]
/**
 * Matches questions about the separate scores, such as 味道打几分. They are answered from the part
 * scores, so the review text is left out of `call`, and the topic traits are dropped; otherwise 味道
 * would narrow the reviews to those that mention taste.
 */
const PART_SCORES = /(?:味道?|环境|服务|态度)[^，]*[几少评]分/
/**
 * The lookahead keeps out 3分以上, which is a range, and 五分钟, which is a time.
 */
const STARS = /([1-5一二三四五两])颗?[分星](?!以|钟)/

export function reviews(whose: Whose, question: string) {
  const { store, shop } = whose
  // Used for `call` and `nameOf` alike, so an anonymous review is worded as 匿名客人 in both.
  const author = (review: Review) => review.anonymous ? '匿名客人' : nameIn(whose, review)
  const stars = STARS.exec(question)?.[1]
  // Exists only if the question names a score: 五星 gives a trait called 5分 that takes reviews of
  // exactly 5. Without a number the list is empty and adds nothing to the traits.
  const scored: Trait<Review>[] = stars ? [{ said: STARS, called: `${numberOf(stars)}分`, is: ({ score }) => score === numberOf(stars) }] : []
  return source<Review>('reviews', {
    called: '评价', unit: '条个', meaning: shop.reviewCount ? `一共${shop.reviewCount}条，平均${shop.score}分。` : undefined,
    said: /评价|评论|留言|点评|[说写打]/,
    // Filters by `createdAt`, the same field that `at` returns; the two have to change together.
    rows: when => store.all(records, [ofShop(shop.id), during(records.createdAt, when)], { order: '-createdAt' }),
    at: ({ createdAt }) => createdAt,
    usual: untilNow(),
    who: ({ memberId }) => memberId,
    nameOf: author,
    people: text => peopleIn(whose, text),
    // Gives author, day and score, then the quoted text unless the part scores were asked for.
    call: review => `${author(review)}${dayText(dayOf(review.createdAt))}给${review.score}分${PART_SCORES.test(question) ? '' : `：“${review.content}”`}`,
    text: ({ content }) => content,
    traits: [
      ...scored, { said: /(?:有|带|配)图|照片/, called: '有图', is: ({ pictures }) => pictures.length > 0 },
      { said: /(?<=[没未还冇])(?:有)?回复?了?|回复?[了过]/, called: '回过', not: '还没回', is: ({ replies }) => replies.length > 0 },
      { said: /差评|不满|投诉|抱怨|吐槽|意见|低分|骂|坏话|[说讲][^，]{0,8}(?:不好|不行|[差坏]|不是)/, called: '差评', not: '不是差评', kind: 'mood', is: ({ score }) => score <= POOR },
      { said: /匿名的?/, called: '匿名', is: ({ anonymous }) => anonymous },
      { said: /好评|夸|表扬/, called: '好评', not: '不是好评', kind: 'mood', is: ({ score }) => score > POOR },
      ...PART_SCORES.test(question) ? [] : topics.map(([said, written, called]): Trait<Review> => ({ said, called: `说到${called}`, is: ({ content }) => written.test(content) })),
    ],
    values: [{ said: /评分|打?[几多少]分|几颗?星|[分星]/, called: '', unit: '分星', most: '分最高', least: '分最低', isEach: true, of: ({ score }) => score }],
    facts: [{ said: PART_SCORES, of: ({ taste, environment, service }) => Object.entries({ 口味: taste, 环境: environment, 服务: service }).flatMap(([part, score]) => score ? `${part}${score}分` : []).join('，') || '没有分项打分' }, { said: /怎么回|回的?(?:是)?(?:什么|啥)/, of: ({ replies }) => replies.length ? `回的是“${replies.at(-1)!}”` : '还没回' }],
  })
}
