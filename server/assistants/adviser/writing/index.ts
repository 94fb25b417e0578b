/** A few lines that a merchant can post or send: plain ones, which hold what they told, and a gap where something is still to be told. */
import { products } from '../../../catalog/products/tables'
import { festivalCalled, festivalNames } from '../../../core/calendar'
import { firstSentence } from '../../../core/text'
import { type Abilities, money } from '../ability'
import { fixed, nearestBeside, says } from '../fixed'
import type { Question } from '../question'
import { withFields } from './fields'
import { SHORTER, toldIn, toThem } from './told'

const [ADVERT, NOTICE, GREETING, REPLY, COMEBACK] = ['帮我写个文案', '写个通知，说件事', '写个祝福', '帮我回客人一句', '写句话喊老客回来']
/** What is to be told of goods, where they name none. */
const GAP = '__（什么东西，多少钱）'
/** To whom something happened in the shop. */
const CARES = /问问(?!价)|好[点些]没|道个?歉|慰问|关心/
const care = ['', '今天让您受罪了，真对不起。现在好些了吗？还不舒服就告诉我们，我们陪您去看医生', '']
const notice = ['各位客人：', '__（什么事，哪天）', '']

/** How each begins, what stands there where they tell nothing, and how it ends; by the questions that name them. */
const forms: Record<string, string[]> = {
  [ADVERT]: ['', '', '等您来！'],
  [NOTICE]: notice, 写个放假通知: notice, 写个照常营业的通知: notice, 写个涨价通知: notice, 写个活动通知: notice, 写个搬家通知: notice, 写个解释: notice, 写个失物招领: notice, 写个禁止吸烟的牌子: notice,
  写个招聘: ['招人：', '__（做什么，几点到几点，一个月多少）', '想来的打电话或到店里聊。'],
  [REPLY]: ['您好，', '__（怎么答他）', ''],
  [GREETING]: ['', '祝您和家人身体健康，万事顺顺当当', ''],
  [COMEBACK]: ['', '好久没见您来了，挺惦记的', '有空过来坐坐，等您来！'],
}

const BLANK = '\n空着的填上就能发。告诉我要说什么，我直接写进去，比如“写个通知，明天停水不营业”。'
/** So much must be told to be a matter: 周末活动 alone leaves open what and when. */
const LEAST = 5

/** Of a product that is named or, where nothing is, of what sells best, the shop's own words are told. */
function describe({ store, shop, goods }: Question): string {
  const product = goods?.rows[0] ?? store.first(products, { shopId: shop.id, onSale: true, deletedAt: null }, '-sales')
  return product ? [product.name, money(product.price), firstSentence(product.description)].filter(Boolean).join('，') : GAP
}

/** Who is told something gets no advert. */
const TELLS = /通知|提[醒示]|说明|告示|公告|涨价|牌子/

/** Whoever came last week isn't missed. */
const MISSED = /没[^，]{0,2}来|好久|想|回来|老[客顾主]|沉睡/
const THANKS = '谢谢您来照顾我们，上次还满意吗？哪里不好，直接告诉我们'

/** `said` is what they say now, without what they asked before. */
function write(asked: Question, wanted: string, said = asked.words): string {
  const { words, goods, member, shop } = asked
  const isCare = CARES.test(words)
  const isNotice = wanted === NOTICE || wanted === ADVERT && TELLS.test(words)
  // One regular gets no notice to all.
  const form = isCare || isNotice && member ? COMEBACK : isNotice ? NOTICE : wanted
  const [opening, usual, ending] = isCare ? care : forms[form]
  const letterTo = member && (form === COMEBACK || words.includes(`给${member.called}`)) ? member.called : undefined
  // Whom it is for is greeted by name, and spoken to.
  const own = withFields(asked, said)
  const told = letterTo ? toThem(toldIn(own.replace(letterTo, ''))) : toldIn(own)
  const occasion = [GREETING, ADVERT, COMEBACK].includes(form) && !told.includes('快乐') ? /生日|新年/.exec(words)?.[0] ?? festivalCalled(festivalNames.find(name => words.includes(name)) ?? '') : undefined
  const isMatter = told.length >= LEAST || form === REPLY && told
  // "推推小丸子" says no more than what it is about, and "写条圣诞的" nothing.
  const isOfGoods = form === ADVERT && (!told || !isMatter && occasion || goods?.rows[0].name.includes(told))
  const kept = form === COMEBACK && !isCare && !MISSED.test(words) ? THANKS : usual
  const matter = isMatter ? told : [!occasion && form !== COMEBACK && told, kept || GAP].filter(Boolean).join('，')
  const text = `${opening}${isOfGoods ? describe(asked) : matter}。${SHORTER.test(words) ? '' : ending}`
  return `${letterTo ? `${letterTo.replace(/（.*/, '')}您好！` : ''}${occasion ? `${occasion}快乐！` : ''}${text}——${shop.name}${text.includes('__') ? BLANK : ''}`
}

const answers: Record<string, string | ((asked: Question, said?: string) => string)> = {
  ...Object.fromEntries(Object.keys(forms).map(form => [form, (asked: Question, said?: string) => write(asked, form, said)])),
  写个店铺介绍: ({ shop }) => `${shop.name}：${shop.intro || '__（卖什么，做了几年）。'}${shop.address && `在${shop.address}，`}${shop.hours && `${shop.hours}开门，`}路过进来坐坐。`,
  ...fixed.written('copy'),
}

export const copy = { copy: says(answers) } satisfies Abilities

/** Among friends nobody posts a notice, and one regular gets no advert. */
const plain: [said: RegExp, instead: string[], form: string][] = [
  [/朋友圈/, [NOTICE], ADVERT], [/[给叫喊问](?!我|大家)[^，,]{1,20}[写来]|[给问][他她]|[老熟]客|老主顾|[来过]坐坐/, [ADVERT, NOTICE], COMEBACK], [/回[他她]?一[个句]|[话句]回(?!来)/, Object.keys(forms), REPLY],
]

/** For who plainly wants something written. */
export function writeText(asked: Question, said: string): string {
  const nearest = nearestBeside(ADVERT, asked)
  const answer = answers[plain.find(([said, instead, form]) => said.test(asked.words) && instead.includes(nearest) && !(form === COMEBACK && asked.goods))?.[2] ?? nearest]
  return typeof answer === 'string' ? answer : answer(asked, said)
}
