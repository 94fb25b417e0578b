/** Members and products of the shop that a question names. */
import { and, desc, eq, isNull, sql } from 'drizzle-orm'
import { members } from '../accounts/tables'
import { vocabulary } from '../assistant/needs'
import { isStrange, wordsIn } from '../hearing/words'
import { type ShopMember, shopMembers } from '../members/tables'
import { type Product, products } from '../products/tables'
import type { Shop } from '../shops/tables'
import type { Store } from '../store'

export const nameOf = (store: Store, { name, memberId }: Pick<ShopMember, 'memberId'> & Partial<Pick<ShopMember, 'name'>>) => name ?? store.find(members, memberId)?.nickname ?? '一位会员'

interface Named<Row> { row: Row; called: string }

/** As he is called, or by the end of a long name: 老徐 for 早起的老徐. Of two who are called so it is who comes more often. */
export function memberNamed(store: Store, { id: shopId }: Shop, question: string): Named<ShopMember> | undefined {
  const name = sql<string>`coalesce(${shopMembers.name}, ${members.nickname})`
  const end = sql`substr(${name}, -2)`
  const called = sql<string>`case when instr(${question}, ${name}) then ${name} when length(${name}) > 3 and instr(${question}, ${end}) then ${end} end`
  const [found] = store.db.select({ id: shopMembers.id, called }).from(shopMembers).leftJoin(members, eq(members.id, shopMembers.memberId))
    .where(and(eq(shopMembers.shopId, shopId), isNull(shopMembers.leftAt), sql`length(${called}) > 1`)).orderBy(sql`length(${called}) desc`, desc(shopMembers.purchases)).limit(1).all()
  // 等风来的橘子 isn't meant by who asks for 橘子.
  return found && !vocabulary.get(found.called) ? { row: store.find(shopMembers, found.id)!, called: found.called } : undefined
}

/** By the words of their names: 珍珠奶茶 and 鸡蛋 are enough, where no other kind of thing is meant; else by their category. */
export function productsNamed(store: Store, { id: shopId }: Shop, question: string): { rows: Product[]; called: string } | undefined {
  // "哪款奶茶" names none of them.
  if (/哪|别的|隔壁|店/.test(question)) return undefined
  const all = store.all(products, { shopId, deletedAt: null })
  const words = wordsIn(question).filter(word => word.length > 1 || vocabulary.get(word)?.isGood).sort((a, b) => b.length - a.length)
  const whole = all.find(({ name }) => question.includes(coreOf(name)))
  if (whole) return { rows: [whole], called: coreOf(whole.name) }
  const ways: ((product: Product, word: string) => boolean)[] = [
    ({ name }, word) => name.includes(word),
    ({ category }, word) => category.includes(word),
    // 双溪新米 is meant by 大米.
    ({ name }, word) => Boolean(vocabulary.get(word)?.isGood) && coreOf(name).endsWith(word.at(-1)!),
  ]
  for (const fits of ways) {
    const called = words.find(word => (vocabulary.get(word) || isStrange(word)) && all.some(product => fits(product, word)))
    if (called) return { rows: all.filter(product => fits(product, called)), called }
  }
  return undefined
}

const coreOf = (name: string) => name.replace(/[（(\s].*/, '')

const SURNAMES = '张王李赵刘陈杨黄周吴徐孙胡朱高林何郭马罗宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武乔贺赖龚文'

/** Somebody whom the shop doesn't know: 张姐, 老王, 陈先生. */
export const STRANGER = new RegExp(`[老小阿][${SURNAMES}](?!客)|[${SURNAMES}](?:姐|哥|叔|姨|阿姨|婆婆|爷爷|奶奶|老师|老板|总|先生|女士|小姐)`)
