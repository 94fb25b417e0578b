/** The shop's own categories: by hand, from a template, or proposed. */
import { products } from '../../catalog/products/tables'
import { type Call, type KeeperCall, refuse } from '../../core/call'
import { namesIn } from '../../core/text'
import { filled } from '../../tools/language-model/written'
import { categoryTemplates, templateFor } from './category-templates'
import { type CategorySource, productCategories } from './tables'

const LONGEST_NAME = 20
const MOST = 100

export const listCategories = ({ store, tendedShop }: KeeperCall) =>
  store.all(productCategories, { shopId: tendedShop.id }, { order: ['sortOrder', 'id'] }).map(({ id, name, sortOrder, source }) => ({ id, name, sort_order: sortOrder, source }))

export function createCategory(call: KeeperCall<{ name: string; sort_order?: number }>) {
  return { id: addCategory(call, 0) ?? refuse('已有同名分类') }
}

export function changeCategory(call: KeeperCall<{ name: string; sort_order?: number }>) {
  const { store } = call
  const category = findCategory(call)
  const name = nameIn(call)
  const namesake = store.first(productCategories, { shopId: category.shopId, name })
  if (namesake && namesake.id !== category.id) refuse('已有同名分类')
  store.change(productCategories, category.id, { name, sortOrder: placeIn(call) ?? category.sortOrder })
  store.change(products, { shopId: category.shopId, category: category.name }, { category: name })
}

/** Its products stay, without a category. */
export function deleteCategory(call: KeeperCall) {
  const { id, shopId, name } = findCategory(call)
  call.store.remove(productCategories, id)
  call.store.change(products, { shopId, category: name }, { category: '' })
}

export function createFromTemplate(call: KeeperCall) {
  const { categories } = categoryTemplates.find(({ id }) => id === call.pathId()) ?? refuse('模板不存在')
  return createAll(call, categories.map(name => ({ name })), 1)
}

export function createProposed(call: KeeperCall<{ categories: { name: string; sort_order?: number }[] }>) {
  const entries = call.field('categories')
  if (!Array.isArray(entries) || !entries.length) refuse('请至少添加一个有效分类')
  if (entries.length > MOST) refuse(`最多${MOST}个分类`)
  return createAll(call, entries, 2)
}

export function proposeCategories(call: Call<{ store_description: string }>) {
  const described = call.text('store_description') || refuse('请描述您的门店类型')
  const { categories, store_type = '', suggestions = '' } = filled(call, { facts: `店主说：${described}`, wish: '给他的商品分类，顾客一眼能找到东西' }, {
    categories: { about: '五到十个分类名，用逗号隔开', longest: 120 }, store_type: { about: '这是什么店', longest: 10 }, suggestions: { about: '一句分类的建议', longest: 60 },
  })
  if (categories) return { categories: namesIn(categories).filter(({ length }) => length <= LONGEST_NAME).map((name, index) => ({ name, sort_order: index + 1 })), store_type, suggestions }
  const template = templateFor(described)
  return {
    categories: template?.categories.map((name, index) => ({ name, sort_order: index + 1 })) ?? [],
    store_type: template?.name ?? '',
    suggestions: template ? '按描述中的关键词选自现成模板，名称可以修改，也可以增减' : '',
  }
}

/** What stands already isn't made again, and stays before what is new. */
function createAll(call: KeeperCall, entries: object[], source: CategorySource) {
  const { id: business_id } = call.tendedShop
  const created = entries.filter(entry => addCategory(call.with({ ...entry, business_id, sort_order: undefined }), source))
  return created.length ? { created_count: created.length } : refuse('这些分类都已经有了')
}

function addCategory(call: KeeperCall<{ name: string; sort_order?: number }>, source: CategorySource): number | undefined {
  const { store, tendedShop: { id: shopId } } = call
  if (store.count(productCategories, { shopId }) >= MOST) refuse(`最多${MOST}个分类`)
  const last = store.first(productCategories, { shopId }, '-sortOrder')?.sortOrder ?? 0
  return store.addOnce(productCategories, { shopId, name: nameIn(call), sortOrder: placeIn(call) ?? last + 1, source })?.id
}

const findCategory = (call: KeeperCall) =>
  call.store.first(productCategories, { id: call.pathId(), shopId: call.tendedShop.id }) ?? refuse('分类不存在或已删除')

function nameIn(call: Call<{ name: string }>): string {
  const name = call.text('name') || refuse('请输入分类名称')
  return name.length > LONGEST_NAME ? refuse(`分类名称不能超过${LONGEST_NAME}字`) : name
}

const placeIn = (call: Call<{ sort_order?: number }>) => call.count('排序', 0, 1e6, 'sort_order')
