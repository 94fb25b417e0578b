/** Members and products of the shop that a question names. */
import { members } from '../accounts/tables'
import { type ShopMember, shopMembers } from '../members/tables'
import { type Product, products } from '../products/tables'
import type { Shop } from '../shops/tables'
import type { Store } from '../store'

export const nameOf = (store: Store, { name, memberId }: Pick<ShopMember, 'memberId'> & Partial<Pick<ShopMember, 'name'>>) => name ?? store.find(members, memberId)?.nickname ?? '一位会员'

interface Named<Row> { row: Row; called: string }

const longest = <Row>(found: Named<Row>[]): Named<Row> | undefined => found.filter(({ called }) => called).sort((a, b) => b.called.length - a.called.length)[0]

/** As he is called, or by the end of a long name: 老徐 for 早起的老徐. */
export function memberNamed(store: Store, { id: shopId }: Shop, question: string): Named<ShopMember> | undefined {
  return longest(store.all(shopMembers, { shopId, leftAt: null }).map(row => {
    const name = nameOf(store, row)
    const forms = [name, ...name.length > 3 ? [name.slice(-2)] : []]
    return { row, called: forms.find(form => form.length > 1 && question.includes(form)) ?? '' }
  }))
}

const SHORTEST = 3

/** By a whole name, or a piece of three characters: 珍珠奶茶 for 金桂珍珠奶茶; else all of a category. */
export function productsNamed(store: Store, { id: shopId }: Shop, question: string): { rows: Product[]; called: string } | undefined {
  const all = store.all(products, { shopId, deletedAt: null })
  const named = longest(all.map(row => ({ row, called: sharedPiece(row.name.replace(/[（(\s].*/, ''), question) })))
  if (named) return { rows: [named.row], called: named.called }
  const called = all.map(({ category }) => category).find(category => category.length > 1 && question.includes(category))
  return called ? { rows: all.filter(({ category }) => category === called), called } : undefined
}

function sharedPiece(name: string, text: string): string {
  for (let length = name.length; length >= Math.min(SHORTEST, name.length); length--) {
    for (let start = 0; start + length <= name.length; start++) {
      const piece = name.slice(start, start + length)
      if (text.includes(piece)) return piece
    }
  }
  return ''
}

const SURNAMES = '张王李赵刘陈杨黄周吴徐孙胡朱高林何郭马罗宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武乔贺赖龚文'

/** Somebody whom the shop doesn't know: 张姐, 老王, 陈先生. */
export const STRANGER = new RegExp(`[老小阿][${SURNAMES}](?!客)|[${SURNAMES}](?:姐|哥|叔|姨|阿姨|婆婆|爷爷|奶奶|老师|老板|总|先生|女士|小姐)`)
