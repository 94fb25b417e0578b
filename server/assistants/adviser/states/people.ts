/** Who bears which tag, and whose login works. */
import { staff } from '../../../identity/accounts/tables'
import { usualSpending } from '../../../loyalty/customers/standing'
import { tagDefs } from '../../../loyalty/member-tags/tables'
import { carries, countCarriers, tagsOf } from '../../../loyalty/member-tags/tags'
import { shopMembers } from '../../../loyalty/members/tables'
import { nameOf } from '../named'
import type { Asked } from '../question'
import { listed } from '../records/rows'
import type { State } from './state'

/**
 * Only decides whether tellTags first says that no tag has the name they used.
 */
const WHO = /谁|哪(?:几|些|个)?[个位]?(?:人|会员|客人)/

/**
 * What is told depends on whom and what the question names. A member alone gets their own tags, a
 * member and a tag in a yes-or-no question gets yes or no, a tag otherwise gets its bearers, and
 * neither gets the list of all tags.
 */
function tellTags({ store, shop: { id: shopId }, member, said: { about } }: Asked): string | undefined {
  const all = store.all(tagDefs, { shopId })
  const named = all.find(({ name }) => about.includes(name))
  // Worked out once and handed to each tag check below, so that all of them measure against the
  // same figure.
  const usual = usualSpending(store, shopId)
  if (member && !named) {
    const own = tagsOf(store, member.row, usual)
    return own.length ? `${nameOf(store, member.row)}的标签有${own.length}个：${own.map(({ name }) => name).join('、')}。` : `${nameOf(store, member.row)}还没有标签。`
  }
  if (member && named && /是不是|有没有|[吗没]$/.test(about)) {
    // Compared by id, so the answer rests on the tag found above and not on its wording.
    const bears = tagsOf(store, member.row, usual).some(({ id }) => id === named.id)
    return `${bears ? '是的' : '没有'}，${nameOf(store, member.row)}${bears ? '有' : '没有'}“${named.name}”这个标签。`
  }
  if (!named && /是什么标签/.test(about)) return undefined
  if (!named) return all.length ? `${WHO.test(about) ? '没有叫这个的标签。' : ''}有${all.length}个标签：${all.map(tag => `${tag.name}（${countCarriers(store, shopId, [tag], usual)}位）`).join('、')}。` : '还没有建标签。'
  // Members who left are kept out, and those who spent most come first.
  const found = store.all(shopMembers, [{ shopId, leftAt: null }, carries(named, usual)], { order: '-spent' })
  return found.length ? `有${found.length}位，标签“${named.name}”：${listed(found.map(one => nameOf(store, one)), 20)}。` : `标签“${named.name}”还没有打给谁。`
}

function tellLogins({ store, shop: { id: shopId }, said: { about } }: Asked): string | undefined {
  const all = store.all(staff, { shopId })
  // Removed staff are still in this list, so that one who is named can be told apart from a name
  // nobody has.
  const one = all.find(({ name }) => about.includes(name))
  // Has to come before the check of `active`, because removal settles the matter whatever that
  // flag says.
  if (one?.removedAt) return `不能登录，${one.name}的员工账号已经删除了。`
  if (one) return one.active ? `能登录，${one.name}的员工账号是启用的。要停，在商户中心点“员工推广”，找到他点“停用”。` : `不能登录，${one.name}的员工账号已经停用了。要恢复，在商户中心点“员工推广”，找到他点“启用”。`
  // With nobody named, the question must speak of staff, and not of someone leaving, to get the
  // general list.
  if (!/员工|店员/.test(about) || /离职|不干|不做|走了/.test(about)) return undefined
  // Removed accounts appear in neither half.
  const [on, off] = [true, false].map(active => all.filter(person => !person.removedAt && person.active === active).map(({ name }) => name))
  return `能登录的有${on.length}位${on.length ? `：${on.join('、')}` : ''}；停用的${off.length ? `有${off.length}位：${off.join('、')}` : '没有'}。`
}

/** "少糖的那几个人是谁" means a tag of the shop's own. */
const tellBearers = (asked: Asked) =>
  asked.store.all(tagDefs, { shopId: asked.shop.id, byRule: false }).some(({ name }) => asked.said.about.includes(`${name}的`)) ? tellTags(asked) : undefined

/**
 * The first pattern passes over 标签机 and 标签打印, which mean a device. The second catches questions
 * without the word 标签, and tellBearers answers only if a tag not made by rule stands there
 * followed by 的.
 */
export const people: State[] = [
  { said: /标签(?!机|打印|是贴|.*(?:没来|消费|花|买|用过))/, tell: tellTags },
  { said: /的(?:那|是)?[^，,]{0,3}(?:人|会员|客人)(?!.*[订单点买])/, tell: tellBearers },
  { said: /能[^，,]{0,3}登|登[得不]|还在[^，,]{0,4}(?:上班|店里|做)|停[了用]|启用|账号[^，,]{0,4}(?:停|开着|开了|还在|几个)|几个[^，,]{0,4}账号(?!.*[拉扫带])/, tell: tellLogins },
]
