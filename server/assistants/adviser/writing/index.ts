/** A few lines that a merchant can post or send: plain ones, which hold what they told, and a gap where something is still to be told. */
import { products } from '../../../catalog/products/tables'
import { firstSentence } from '../../../core/text'
import { type Abilities, money } from '../ability'
import { festivalIn } from '../advice/festivals'
import { fixed, nearestBeside, says } from '../fixed'
import type { Question } from '../question'
import { SHORTER, toldIn } from './told'

const [ADVERT, NOTICE, GREETING, REPLY, COMEBACK] = ['帮我写个文案', '写个通知，说件事', '写个祝福', '帮我回客人一句', '写句话喊老客回来']

/** By the questions that name them. In place of a gap stands what they told. */
const texts: Record<string, string> = {
  [ADVERT]: '__（什么东西，多少钱）。等您来！',
  [NOTICE]: '各位客人：__（什么事，哪天）。',
  写个放假通知: '各位客人：__（哪天到哪天休息）。',
  写个照常营业的通知: '各位客人：__（哪几天照常开门）。',
  写个涨价通知: '各位客人：__（哪天起，哪样加多少）。',
  写个活动通知: '各位客人：__（哪天，什么东西，便宜多少）。',
  写个搬家通知: '各位客人：__（搬到哪里，哪天开门）。',
  写个解释: '各位客人：__（为什么）。',
  写个失物招领: '各位客人：__（什么东西落在店里了，找谁拿）。',
  写个禁止吸烟的牌子: '各位客人：__（请勿吸烟）。',
  写个招聘: '招人：__（做什么，几点到几点，一个月多少）。想来的打电话或到店里聊。',
  [REPLY]: '您好，__（怎么答他）。',
  [GREETING]: '祝您和家人身体健康，万事顺顺当当！',
  写句感谢的话: '谢谢您一直照顾我们，有您常来，我们才开得下去。有空来坐坐！',
  '请客人写好评，怎么说': '谢谢您来。觉得好，请在App里给我们写一句评价；哪里不好，直接告诉我，我来改。',
  [COMEBACK]: '好久没见您来了，挺惦记的。这两周有空过来看看，有好东西给您留着！',
  '提醒会员来用券，写一条': '您手里还有我们的券或者卡，快到期了，这几天来用掉吧！',
  写句话叫客人续卡: '您的卡快用完了，下次来续一张，还是老样子给您留着。',
  '请客人扫码入会，写一句': '扫一下这个码，就是我们的会员：上新和优惠先告诉您。',
  写句欢迎的话: '欢迎您来！随便看看，有什么想要的跟我说。',
}

const GAP = /__（.*）/
const BLANK = '\n空着的填上就能发。告诉我要说什么，我直接写进去，比如“写个通知，明天停水不营业”。'
/** So much must be told to be a matter: 周末活动 alone leaves open what and when. */
const LEAST = 5
/** A price, a day or a present mustn't get lost where a text has no gap. */
const MATTERS = /[\d二三四五六七八九十]|送|免费|券/

const TERMS = /[\d折价免送满减新到]/

/** Of a product that is named or, where nothing is, of what sells best, the shop's own words are told. */
function describe({ store, shop, goods }: Question): string | undefined {
  const product = goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true, deletedAt: null }, '-sales')
  return product && [product.name, money(product.price), firstSentence(product.description)].filter(Boolean).join('，')
}

const TO_REGULARS = /[给叫问][他她]|[老熟]客/

/** What the text is to be about, as far as they told it. */
function matterOf(asked: Question, form: string): string {
  const { about = '', facts, isMore } = toldIn(asked.words)
  // "推推小丸子" says no more than what it is about; "橙茶今天半价" does.
  const isOfGoods = form === ADVERT && (asked.goods || !TO_REGULARS.test(asked.words)) && facts.every(fact => asked.goods?.rows[0].name.includes(fact.replace(/的$/, ''))) && (isMore ? asked.goods && !TERMS.test(asked.words) : !about || asked.goods?.rows[0].name.includes(about))
  return isOfGoods && describe(asked) || [form.includes(about) ? '' : about, facts.join('，')].filter(Boolean).join('：')
}

function write(asked: Question, form: string): string {
  const matter = matterOf(asked, form)
  // "写条朋友圈，圣诞的" wishes a happy one.
  const isOfFestival = form === ADVERT && matter.length < LEAST && festivalIn(asked.words) !== undefined
  const text = isOfFestival ? '有空来坐坐，等您来！' : texts[form === ADVERT && matter.length < LEAST && TO_REGULARS.test(asked.words) ? COMEBACK : form]
  const [gap] = GAP.exec(text) ?? []
  const whole = isOfFestival ? text : gap ? text.replace(gap, matter.length < (form === REPLY ? 1 : LEAST) ? [matter, gap].filter(Boolean).join('，') : matter)
    : `${text}${MATTERS.test(matter) ? `${matter}。` : ''}`
  const occasion = form === GREETING || form === ADVERT ? /生日|新年/.exec(asked.words)?.[0] ?? festivalIn(asked.words) : undefined
  const short = SHORTER.test(asked.words) ? whole.replace(/(?<=。).*/, '') : whole
  return `${occasion ? `${occasion}快乐！` : ''}${short}——${asked.shop.name}${whole.includes('__') ? BLANK : ''}`
}

const answers: Record<string, string | ((asked: Question) => string)> = {
  ...Object.fromEntries(Object.keys(texts).map(form => [form, (asked: Question) => write(asked, form)])),
  [ADVERT]: asked => write(asked, /通知|提[醒示]|说明|告示|公告|涨价/.test(asked.words) ? NOTICE : ADVERT),
  写个店铺介绍: ({ shop }) => `${shop.name}：${shop.intro || '__（卖什么，做了几年）。'}${shop.address && `在${shop.address}，`}${shop.hours && `${shop.hours}开门，`}路过进来坐坐。`,
  ...fixed.written('copy'),
}

export const copy = { copy: says(answers) } satisfies Abilities

/** Among friends nobody posts a notice, and one regular gets no advert. */
const plain: [said: RegExp, instead: string, form: string][] = [[/朋友圈/, NOTICE, ADVERT], [/给(?!我|大家|会员|老?客|[他她]们)[^，,]{1,20}写|[叫喊](?!大家|[他她]们).{1,5}来/, ADVERT, COMEBACK], [/回[他她]?一[个句]|[话句]回(?!来)/, '', REPLY]]

/** For who plainly wants something written. */
export function writeText(asked: Question): string {
  const nearest = nearestBeside(ADVERT, asked)
  const answer = answers[plain.find(([said, instead, form]) => said.test(asked.words) && (!instead || instead === nearest) && !(form === COMEBACK && asked.goods))?.[2] ?? nearest]
  return typeof answer === 'string' ? answer : answer(asked)
}
