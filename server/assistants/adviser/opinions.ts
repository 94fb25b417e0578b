/** What customers say of the shop, and what they ask it. */
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { type Review, reviews } from '../../messaging/reviews/tables'
import { numberOf } from '../../tools/hearing/numbers'
import { periodsIn } from '../../tools/hearing/period'
import type { Abilities, Asked } from './ability'
import { nameOf, productsNamed } from './named'
import { isThere } from './wanted'

const POOR = 3
const MOST = 3
const NO_REPLIES = 'App里没有写回复的地方，也就不记回没回。'

const quoteIn = (store: Store) => ({ score, content, anonymous, memberId }: Review) => `${anonymous ? '匿名客人' : nameOf(store, { memberId })}${score}分：“${content}”`

/** What customers write about, in their words. */
const topics: [said: RegExp, written: RegExp][] = [
  [/等|慢|快不快|排队/, /等|慢|排队|久/], [/甜/, /甜|糖/], [/贵|(?<!评)价/, /贵|价|实惠|便宜/], [/服务|态度|店员/, /服务|态度|热情|耐心|店员/], [/味道|好[吃喝]|难[吃喝]|口味/, /味|好[吃喝]|难[吃喝]/], [/卫生|干净|脏|头发/, /干净|卫生|脏|头发/],
  [/环境|吵|隔音/, /环境|吵|隔音|安静/], [/分量|量少|杯子小/, /分量|量[少小大]|小了/],
]

/** The number alone, the good ones, the bad ones, or those that speak of something. */
function tellReviews({ store, shop, question }: Asked): string {
  // The score of today is that of always.
  const [period] = periodsIn(question.replace(/现在|目前/g, ''))
  const all = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
  const told = period ? all.filter(({ createdAt }) => dayOf(createdAt) >= period.from && dayOf(createdAt) <= period.to) : all
  const when = period?.name ?? ''
  if (!told.length) return `${when}还没有人评价过。`
  const quote = quoteIn(store)
  const quoted = (some: Review[]) => some.length ? `：${some.slice(0, MOST).map(quote).join('；')}` : ''
  const [poor, good] = [told.filter(({ score }) => score <= POOR), told.filter(({ score }) => score > POOR)]
  const stars = /([1-5一二两三四五])颗?[分星](以下)?/.exec(question)
  if (stars) {
    const same = told.filter(({ score }) => stars[2] ? score <= numberOf(stars[1]) : score === numberOf(stars[1]))
    if (!same.length) return `${when}没有${numberOf(stars[1])}分${stars[2] ?? ''}的评价，最低的是${quote(told.toSorted((a, b) => a.score - b.score)[0])}。`
    return `${when}${numberOf(stars[1])}分${stars[2] ?? ''}的评价有${same.length}条${quoted(same)}。${/没.{0,2}回|回了/.test(question) ? NO_REPLIES : ''}`
  }
  if (/好评率/.test(question)) return `${when}好评率${shareOf(good.length, told.length)}%：${told.length}条里${good.length}条是好评。`
  if (/评分|几分|多少分|几颗?星|打.{0,2}分/.test(question) && !/为什么|怎么|哪里/.test(question)) return `店铺评分${shop.score}分，共${all.length}条评价。`
  const own = told.filter(({ memberId, anonymous }) => !anonymous && question.includes(nameOf(store, { memberId })))
  if (own.length) return `${own.map(quote).join('；')}。`
  const thing = productsNamed(store, shop, question)?.called
  const topic = topics.find(([said]) => said.test(question))
  if ((thing ?? topic) && !/好评|差评/.test(question)) {
    const about = told.filter(({ content }) => thing ? content.includes(thing) : topic![1].test(content))
    return about.length ? `有${about.length}条说到这个${quoted(about)}。` : `${told.length}条评价里没有人说到这个。`
  }
  if (/好评.*差评/.test(question)) return `${when}好评${good.length}条，差评${poor.length}条。`
  if (/最[差低]|差评|骂|坏话|投诉|不满|不好(?!不)|抱怨|吐槽|低分|嫌|意见|扣/.test(question)) return poor.length ? `${isThere(question, 1)}${when}${POOR}分以下的有${poor.length}条${quoted(poor)}。` : `${when}没有差评。`
  if (/好评|夸|表扬/.test(question)) return `${isThere(question, good.length)}${when}好评有${good.length}条${/几|多少/.test(question) ? '' : quoted(good)}。`
  if (/没.{0,2}回|回了/.test(question)) return `${NO_REPLIES}${when}一共${told.length}条评价，${POOR}分以下的${poor.length}条，能打电话的先打给他们。`
  if (/几条|多少条|多少个评/.test(question)) return `${when}有${told.length}条评价。`
  return `店铺评分${shop.score}分，共${all.length}条评价。${when || '最近'}的${quoted(told)}。${poor.length ? `${POOR}分以下的有${poor.length}条。` : '没有差评。'}`
}

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?]/g
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
function tellClients({ store, shop, question }: Asked): string {
  if (/[开关]门|营业|几点/.test(question) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  const wanted = signsOf(question.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}

export const opinions = {
  askedByClients: {
    answer: tellClients,
  },
  reviews: {
    answer: tellReviews,
  },
} satisfies Abilities
