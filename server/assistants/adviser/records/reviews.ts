/** What customers say of the shop, and what they ask it. */
import { products } from '../../../catalog/products/tables'
import { dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { type Review, reviews as table } from '../../../messaging/reviews/tables'
import { numberOf } from '../../../tools/hearing/numbers'
import type { Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, isMeant, whenText } from '../question'
import { thereIs } from '../yes-no'
import { type Rows, tellRows } from './rows'

/**
 * Answers what published reviews say, and how the shop could reply to a customer's question.
 * tellReviews loads the reviews newest first, keeps those of the meant days and hours, then runs
 * down early returns in which the first fitting pattern decides, so moving a branch changes
 * answers. Questions about who wrote or on which day go through the table named written to
 * tellRows, and tellPoor enters the same chain with a reworded question. tellClients leaves
 * reviews aside and matches the question's characters against the shop's own texts. A score of 3
 * or less counts as poor, anything above it as good.
 */
export const POOR = 3
const MOST = 3
const NO_REPLIES = 'App里没有写回复的地方，也就不记回没回。'

/**
 * Quotes and the rows for tellRows both take the name from here, so an anonymous guest stays
 * unnamed in either.
 */
export const author = ({ anonymous, memberId }: Review, { store }: Asked) => anonymous ? '匿名客人' : nameOf(store, { memberId })
const quote = (review: Review, asked: Asked) => `${author(review, asked)}${review.score}分：“${review.content}”`

/** What customers write about, in their words. */
export const topics: [said: RegExp, written: RegExp][] = [
  [/等|慢|快不快|排队/, /等|慢|排队|久/], [/甜/, /甜|糖/], [/贵|(?<!评)价/, /贵|价|实惠|便宜/], [/服务|态度|店员/, /服务|态度|热情|耐心|店员/], [/味道|好[吃喝]|难[吃喝]|口味/, /味|好[吃喝]|难[吃喝]/], [/卫生|干净|脏|头发/, /干净|卫生|脏|头发/],
  [/环境|吵|隔音/, /环境|吵|隔音|安静/], [/分量|量少|杯子小/, /分量|量[少小大]|小了/],
]

/** Who wrote them, and when, is counted like any other record. */
const written: Rows<Review> = {
  unit: '条', what: '评价', did: '写了评价', usual: '开店以来',
  // Both ends of the span are included, and the comparison is by the day that dayOf gives, not by
  // the raw timestamp. Newest first is what tellRows expects when it picks the latest or the
  // earliest row.
  all: ({ store, shop }, { from, to }) => store.all(table, { shopId: shop.id, published: true }, { order: '-createdAt' }).filter(({ createdAt }) => dayOf(createdAt) >= from && dayOf(createdAt) <= to),
  // The member id keeps two anonymous guests apart when people are counted, though both carry the
  // same label.
  at: ({ createdAt }) => createdAt, who: (review, asked) => ({ id: review.memberId, name: author(review, asked) }), one: quote,
  kinds: [{ said: /差评|不满|低分/, what: '差评', did: '写了差评', is: ({ score }) => score <= POOR }, { said: /好评|夸|表扬/, what: '好评', did: '写了好评', is: ({ score }) => score > POOR }],
}

const STARS = /([1-5一二三四五两])颗?[分星](以[下上])?/

/** Those with so many stars; a score of four and a half is above four. */
function tellStars(asked: Asked, told: Review[], when: string): string | undefined {
  const { said: { about, score } } = asked
  // With "三星以下" stars is 三 and side is 以下. A score already understood in the question, without a
  // side, is read as "and above"; a bare "三星" leaves side empty and means exactly three.
  const [, stars, side = score ? '以上' : ''] = STARS.exec(about) ?? []
  const limit = score ?? (stars && numberOf(stars))
  if (!limit) return undefined
  // The inner score is the review's own and hides the outer one. With limit 3, 以下 keeps 1 to 3, 以上
  // keeps 3 and up, and no side keeps just 3.
  const same = told.filter(({ score }) => side === '以下' ? score <= limit : side ? score >= limit : score === limit)
  // The caller has made sure that told isn't empty, so there is a lowest review to quote. toSorted
  // leaves told in its order of time, which later quotes rely on.
  if (!same.length) return `${when}没有${limit}分${side}的评价，最低的是${quote(told.toSorted((a, b) => a.score - b.score)[0], asked)}。`
  return `${when}${limit}分${side}的评价有${same.length}条${quoted(asked, same)}。${/没.{0,2}回|回了/.test(about) ? NO_REPLIES : ''}`
}

/**
 * Takes the first three in the order given, so callers passing a newest-first list quote the
 * newest. An empty list gives an empty string, and the sentence around it still closes.
 */
const quoted = (asked: Asked, some: Review[]) => some.length ? `：${some.slice(0, MOST).map(review => quote(review, asked)).join('；')}` : ''

/** The number alone, the good ones, the bad ones, or those that speak of something. */
function tellReviews(asked: Asked): string {
  const { store, shop, goods, said: { about, days: [days], wants, hours } } = asked
  const all = store.all(table, { shopId: shop.id, published: true }, { order: '-createdAt' })
  // Of several named spans the first alone counts here. Without a span every day passes, but
  // isMeant still checks each review.
  const told = all.filter(({ createdAt }) => (!days || dayOf(createdAt) >= days.from && dayOf(createdAt) <= days.to) && isMeant(asked, createdAt))
  const when = days ? whenText(asked, days) : hours?.name ?? ''
  if (!told.length) return `${when}还没有人评价过。`
  const [poor, good] = [told.filter(({ score }) => score <= POOR), told.filter(({ score }) => score > POOR)]
  // Comes before the good and bad branches, since a named number of stars says more than either
  // word. Undefined means no usable number was found, and the chain goes on.
  const stars = tellStars(asked, told, when)
  if (stars) return stars
  // told has at least one review by now, so the share has no zero below the line.
  if (/好评率/.test(about)) return `${when}好评率${shareOf(good.length, told.length)}%：${told.length}条里${good.length}条是好评。`
  // With days named, the average is worked out from those reviews to one decimal: 5, 4 and 4 give
  // 4.333, told as 4.3. Without days the shop's stored score is told beside the count of all its
  // published reviews.
  if (/评分|几分|多少分|几颗?星|打.{0,2}分/.test(about) && !/为什么|怎么|哪里/.test(about)) return days ? `${when}${told.length}条评价，平均${Math.round(told.reduce((sum, { score }) => sum + score, 0) / told.length * 10) / 10}分；店铺评分${shop.score}分。` : `店铺评分${shop.score}分，共${all.length}条评价。`
  if (/谁|哪些人|几个人/.test(about) || wants.day || wants.comparison) return tellRows(written, asked)
  // Anonymous reviews are passed over, so asking by name doesn't reveal that this person wrote
  // one.
  const own = told.filter(({ memberId, anonymous }) => !anonymous && about.includes(nameOf(store, { memberId })))
  if (own.length) return `${own.map(review => quote(review, asked)).join('；')}。`
  const topic = topics.find(([said]) => said.test(about))
  // A named product goes before a topic, and the first topic in the list that fits is used. Words
  // for good or bad reviews skip this branch, so the branches below can answer them.
  if ((goods ?? topic) && !/好评|差评/.test(about)) {
    const mine = told.filter(({ content }) => goods ? content.includes(goods.called) : topic![1].test(content))
    return mine.length ? `${when}有${mine.length}条说到这个${quoted(asked, mine)}。` : `${when}${told.length}条评价里没有人说到这个。`
  }
  // Must stand before the next two branches, or a question about both kinds would hear of the bad
  // ones alone.
  if (/好评.*差评/.test(about)) return `${when}好评${good.length}条，差评${poor.length}条。`
  if (/最[差低]|差评|骂|坏话|投诉|不满|不好(?!不)|抱怨|吐槽|低分|嫌|意见|扣/.test(about)) return poor.length ? `${thereIs(asked, 1)}${when}${POOR}分以下的有${poor.length}条${quoted(asked, poor)}。` : `${when}没有差评。`
  // A question of how many gets the number without quotes.
  if (/好评|夸|表扬/.test(about)) return `${thereIs(asked, good.length)}${when}好评有${good.length}条${/几|多少/.test(about) ? '' : quoted(asked, good)}。`
  if (/没.{0,2}回|回了/.test(about)) return `${NO_REPLIES}${when}一共${told.length}条评价，${POOR}分以下的${poor.length}条，能打电话的先打给他们。`
  if (/几条|多少条|多少个评/.test(about)) return `${when}有${told.length}条评价。`
  return `店铺评分${shop.score}分，共${all.length}条评价。${when || '最近'}的${quoted(asked, told)}。${poor.length ? `${POOR}分以下的有${poor.length}条。` : '没有差评。'}`
}

/** The worst of them, for who thinks of changing something. */
export const tellPoor = (asked: Asked) => tellReviews(asked.but({ about: '差评', days: [], hours: undefined, wants: { ...asked.said.wants, yesNo: false } }))

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你我您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?·]/g
/**
 * Each remaining character counts once: "可以带狗吗" loses its common characters and leaves 带 and 狗.
 */
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
function tellClients({ store, shop, said: { about } }: Asked): string {
  if (/[开关]门|营业|几点/.test(about) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  // Drops everything up to the first 问, so "客人问可以带狗吗" is matched by what the customer said.
  const wanted = signsOf(about.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  // The sort is stable, so among equal lines the earlier source wins: tags, then profile tags, the
  // intro and story, and last the goods.
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  // At least half of the wanted characters must be shared: one of two is enough, three need two.
  // The size check matters because with nothing wanted, zero shared would pass for any line.
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}

export const opinions = {
  askedByClients: { answer: tellClients },
  reviews: { answer: tellReviews },
} satisfies Records
