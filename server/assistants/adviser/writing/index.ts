/** A few lines that a merchant can post or send as they stand, from what their shop sells and what they tell. */
import { posts } from '../../../messaging/community/tables'
import type { Abilities } from '../ability'
import { nearestBeside, says } from '../fixed'
import { productsNamed } from '../named'
import type { Question } from '../question'
import { advertise } from './advert'
import { inManner, OTHERWISE, wantedIn } from './manner'
import { namesFor } from './names'
import { notes } from './notes'
import { thingIn } from './thing'
import { toldIn } from './told'

/** What belongs before the text itself. */
const openings: [said: RegExp, told: string][] = [
  [/(?:做|弄|画|设计|配)\S{0,4}(?:海报|图)|海报.{0,3}做/, '图我画不了，字先写好，拿去打印店排一下就行：\n'],
  [/(?:发|拍|朋友圈写)(?:点|个|些|条)?(?:什么|啥|么[事斯])(?!祝福|名)|吸引人|有人[看点]|没人看|愿意点/, '最有人看的是三样：今天新到的、做的过程、老客的一句话。配一张自己拍的照片，别超过三行，比如：\n'],
]

const NOT_OWN = '改别人写好的话我不在行，重新写一条可以：告诉我写给谁、说什么事，比如“写个停水通知”“写句柠檬茶的广告”。'

/** A price, a day or a present mustn't get lost. */
const MATTERS = /[\d二三四五六七八九十]|送|免费/
/** These take up what they tell in words of their own. */
const INDIRECT = /卡片|道歉|回客人|祝福|招聘|放假|失物/

/** Some forms have one wording: what they tell besides stands behind its first sentence. */
function noteWithFacts(form: string, asked: Question): string {
  const note = writeNote(form, asked)
  const lost = INDIRECT.test(form) ? [] : toldIn(wantedIn(asked.words).text).facts.filter(fact => !note.includes(fact) && MATTERS.test(fact))
  return lost.length ? note.replace(/(?<=[。！])|$/, `${lost.join('，')}。`) : note
}

const written = (write: (asked: Question) => string) => (asked: Question): string => `${openings.find(([said]) => said.test(asked.words))?.[1] ?? ''}${write(asked)}`

/** So much at least must be told to be a matter. */
const LEAST = 4

/** "给买过新米的客人写个通知，说新到了一批" */
const NO_SUBJECT = /^(?:新到|到了|到货|上新|来了|又有|降价|涨)/

function writeNote(form: string, { store, shop, words }: Question): string {
  // What hangs over the door is no product, though some are called so.
  const product = productsNamed(store, shop, words.replace('招牌', ''))?.rows[0].name ?? thingIn(words)
  const wanted = wantedIn(words)
  const { about, facts, stress } = toldIn(wanted.text)
  // "想涨价" is what the notice is called.
  const own = [...facts, stress ?? form].filter(fact => !form.includes(fact)).join('，')
  const told = NO_SUBJECT.test(own) ? `${product ?? ''}${own}` : own
  const matter = { about: about && !form.includes(about) ? about : undefined, told: told.length < LEAST ? undefined : told }
  const job = store.first(posts, { shopId: shop.id, type: 3, status: 1 }, '-createdAt')
  const note = inManner(notes[form]({ shop, name: shop.name, said: wanted.text, ...matter, product, job }), wanted)
  return `${note}${note.includes('__') ? '\n空着的填上就能发。' : ''}`
}

const answers: Record<string, string | ((asked: Question) => string)> = {
  帮我写个文案: written(advertise), 想个好听的名字: ({ words }) => namesFor(words), ...Object.fromEntries(Object.keys(notes).map(form => [form, written(asked => noteWithFacts(form, asked))])),
  帮我写份合同: '守则、规则和合同这类长的我不会写。我会写一两句的：广告、通知、招聘、祝福和给客人的回复。', 帮我把这段话改通顺: NOT_OWN,
}

const [USUAL, NOTICE] = ['帮我写个文案', '写个通知，说件事']
/** What a text is called tells its form, where it is like no other. */
const called: [said: RegExp, form: string][] = [
  [/祝福|拜年|问候|贺词/, '写个祝福'], [/招(?:聘|人|个|[早中晚夜]班|学徒)/, '写个招聘'], [/感谢|谢谢/, '写句感谢的话'], [/回(?:一[下句]|[他她复]|客人)/, '帮我回客人一句'], [/通知|说明|告示|公告|提醒|[纸字]?条子|规矩|声明/, NOTICE],
]
/** These words leave no doubt. */
const surely: [said: RegExp, form: string][] = [[/卡片|贺卡|花卡|蛋糕(?:上|的祝福)/, '写句卡片上的话'], [/续[卡费]/, '写句话叫客人续卡'], [/解释/, '写个解释'], [/请勿|禁止|请?不要|小心/, '写个禁止吸烟的牌子']]
/** Without these words it is none of that form, however like it is. */
const needed: Record<string, RegExp> = { 写个涨价通知: /涨|贵|加[价收]|调[价整]|提价/, 写个搬家通知: /搬|新店|换地方/, 写个放假通知: /休|关|停|放假|歇|不[开营]|装修|打烊|出门/ }

/** The kind of text that they want. */
function formOf(asked: Question): string {
  const plain = surely.find(([said]) => said.test(asked.words))?.[1]
  if (plain) return plain
  const heard = nearestBeside(USUAL, asked)
  const isSure = heard !== USUAL && (needed[heard]?.test(asked.words) ?? true)
  return isSure ? heard : called.find(([said]) => said.test(asked.words))?.[1] ?? (heard === USUAL ? USUAL : NOTICE)
}

/** For who plainly wants something written. */
export function writeText(asked: Question): string {
  const alone = asked.instead(asked.words)
  // What it is was said first, how it should be since.
  const answer = answers[formOf(asked.instead(wantedIn(asked.words).text))]
  return typeof answer === 'string' ? answer : answer(alone)
}

export const copy = { copy: { again: OTHERWISE, ...says(answers) } } satisfies Abilities
