/** A few lines that make people come: of what they tell in their words, else of what sells best. */
import { type Product, products } from '../../../catalog/products/tables'
import { firstSentence } from '../../../core/text'
import { openCouponsOf } from '../../../promotion/coupons/record'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { money } from '../ability'
import { festivalIn, inSeason, weatherIn } from '../advice/festivals'
import { productsNamed } from '../named'
import type { Question } from '../question'
import { isShort, wantedIn, withAdded } from './manner'
import { NEW, thingIn } from './thing'
import { type Told, toldIn } from './told'

interface Given { name: string; about: string; price: string; shop: string; /** A festival or the weather. */ occasion: string; offer: string }
type Texts = ((given: Given) => string)[]

/** Said by people, not by a form. Each next wish for another one takes the next. */
const long: Texts = [
  ({ occasion, name, about, price, shop, offer }) => `${occasion ? `${occasion}，` : '今天想对自己好一点？'}来${shop}，${name}${price || '给您留着'}。${about}${offer}`,
  ({ occasion, name, about, shop, offer }) => `${occasion ? `${occasion}，来点什么？` : '有人问我们家先试什么，'}答案是${name}。${about}${shop}等你。${offer}`,
  ({ occasion, name, about, shop, offer }) => `${occasion && `${occasion}。`}忙了一天，留一点时间给${name}。${about}我们在${shop}。${offer}`,
]
const short: Texts = [
  ({ occasion, name, offer }) => `${occasion || '今天'}，来份${name}。${offer}`,
  ({ occasion, name, offer }) => `${occasion ? `${occasion}，来点` : '今日份'}小快乐：${name}。${offer}`,
]

/** For a blackboard, or who wants to laugh. */
const funny: Texts = [
  ({ name }) => `外面风大，里面有${name}。您看着办。`, ({ name }) => `今天的烦恼，${name}说它来负责。`, ({ name }) => `减肥明天再说，${name}今天就没了。`,
  ({ name }) => `不进来也行，就是${name}会有点难过。`,
]

/** To be called out, or to rhyme. */
const called: Texts = [
  ({ name, price }) => `走一走，看一看，${name}新鲜刚上摊！${price && `只要${price}，`}来晚一步可没得选！`,
  ({ name }) => `街坊邻居来一来，${name}今天刚出来！尝一口，笑一开，明天您还自己来！`,
]

/** Fresh today, whatever it is. */
const fresh: Texts = [
  ({ name, price, shop, offer }) => `今天的${name}到了！${price && `${price}，`}新鲜，数量不多，先到先得。${shop}等您来挑。${offer}`,
]
/** For the first time. */
const launched: Texts = [
  ({ name, about, price, shop, offer }) => `${shop}上新啦：${name}${price && `，${price}`}。${about}第一批不多，想尝鲜的早点来。${offer}`,
  ({ name, about, shop, offer }) => `等了好久，${name}终于来了！${about}今天起在${shop}，来当第一个尝的人。${offer}`,
]

/** To be spoken before a camera. */
const video: Texts = [({ name, about, price, shop, occasion, offer }) =>
  `（对着镜头）${occasion && `${occasion}，`}来我们店，先试这一样：${name}。\n（拍做的过程）${about}${price && `只要${price}。`}\n（拍门口）${shop}，来了就说看视频来的。${offer}`]

const styles: [said: RegExp, texts: Texts][] = [
  [/视频|抖音|镜头|口播/, video], [/顺口|押韵|打油诗|喇叭|叫卖|吆喝|广播/, called], [/逗|笑|趣|幽默|俏皮|好玩|黑板|活泼/, funny], [NEW, launched], [/新鲜|今天[有到]|到货|新到|刚出炉/, fresh],
]

const subjectOf = (asked: Question, text: string): { known?: Product; name: string } => {
  const { store, shop } = asked
  const named = productsNamed(store, shop, text)
  const wanted = thingIn(text)
  // 芋泥奶茶 is none of those that are found by 奶茶, and what is new is none that is only like it.
  const isOther = wanted?.endsWith(named?.called ?? '') && !named?.rows.some(({ name }) => name.includes(wanted)) || NEW.test(text) && !named?.rows.some(({ name }) => text.includes(name))
  const known = isOther ? undefined : named?.rows[0]
  if (!known && wanted) return { name: wanted }
  if (!known && NEW.test(text)) return { name: '__（新品名字）' }
  const best = known ?? inSeason(asked, text)[0] ?? store.first(products, { shopId: shop.id, onSale: true }, '-sales')
  return { known: best, name: best?.name ?? shop.name }
}

/** "写三条不同的". */
const SEVERAL = /[两三四五六\d][条句个](?!字|月|人)/

/** Round about what they tell themselves, the shortest last. */
const own: ((matter: string, shop: string, more: string) => string)[] = [
  (matter, shop, more) => `${matter}。${more}${shop}等您来！`, (matter, shop, more) => `跟您说件好事：${matter}。${more}来${shop}，报一声就行。`, (matter, shop) => `${matter}。——${shop}`, matter => `${matter}。`,
]

/** Of goods with their price, or the weather alone, the usual texts make more. */
const isBare = (fact: string): boolean =>
  /^(?:我们|店里)?有.*的$/.test(fact) || wordsIn(fact.replace(/\d+[元块]?$/, '')).every(isNoun) || fact.length < 6 && Boolean(weatherIn(fact) ?? festivalIn(fact))

/** "满128送蜡烛，30号截止" is what people have to know, and "热乎" what is to stand out. */
function inOwnWords({ about, facts: all, stress, longest = Infinity }: Told, { name, shop, about: known, offer }: Given, { turn, isShort }: { turn: number; isShort: boolean }): string | undefined {
  const head = about ?? (stress ? name : undefined)
  const facts = all.some(fact => !isBare(fact) && !name.includes(fact)) ? all : []
  if (!stress && !facts.length) return undefined
  const matter = [head, [...stress ? [`就是${stress}`] : [], ...facts].join('，')].filter(Boolean).join(facts.length ? '：' : '，')
  const texts = own.map(text => text(matter, shop, `${known}${offer}`))
  const fitting = (isShort ? texts.slice(-1) : [texts[turn % 2], ...texts]).find(({ length }) => length <= longest)
  return fitting ?? texts.at(-1)
}

/** What they wished last chooses the style, else the first. */
export function advertise(asked: Question): string {
  const { store, shop, words } = asked
  const wanted = wantedIn(words)
  const { known, name } = subjectOf(asked, wanted.text)
  const [coupon] = /优惠|券|折|活动|福利|便宜/.test(words) ? openCouponsOf(store, shop.id) : []
  const about = known ? firstSentence(known.description) : ''
  const festival = festivalIn(words)
  const given: Given = {
    name, shop: shop.name, occasion: festival ? `${festival}到了` : weatherIn(words) ?? '', about: about && `${about}。`,
    price: known && !/(?:不|别|莫)(?:要|写|放|带|提).{0,3}价/.test(words) ? money(known.price) : '', offer: coupon ? `现在能领“${coupon.title}”，店铺页面点一下就有。` : '',
  }
  const isBrief = isShort(wanted) || /简单|一句|个字|字以内|标题|杯子/.test(wanted.text)
  const own = {
    ...given,
    name: known?.name ?? '',
    about: known && words.includes(known.name.slice(0, 2)) ? given.about : '',
    offer: wanted.otherwise.some(wish => /优惠|券/.test(wish)) ? given.offer : '',
  }
  // Who wants another one has heard their own words already.
  const theirs = /^换|重[写新来]/.test(wanted.otherwise.at(-1) ?? '') ? undefined : inOwnWords(toldIn(wanted.text), own, { turn: wanted.otherwise.length, isShort: isBrief })
  if (theirs) return withAdded(theirs, wanted)

  const last = wanted.otherwise.at(-1) ?? words
  const texts = isBrief ? short : [last, words].flatMap(wish => styles.find(([said]) => said.test(wish))?.slice(1) as [Texts] | undefined ?? []).at(0) ?? long
  // Another wish begins with another text.
  const turn = wanted.otherwise.length + wanted.text.length
  const ways = Array.from({ length: SEVERAL.test(words) ? texts.length : 1 }, (_, index) => withAdded(texts[(turn + index) % texts.length](given), wanted))
  if (name.includes('__')) return `${ways.join('\n')}\n空着的填上就能发。告诉我新品叫什么，我直接写进去。`
  return `${ways.join('\n')}\n${known || name === shop.name ? '不合意就说“换一条”“再短点”“加个优惠”。' : `店里的商品还没有${name}，记得先用“AI建品”上架。`}`
}
