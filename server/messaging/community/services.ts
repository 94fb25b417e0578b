/** What neighbours do for each other: cleaning, moving, repairs. */
import type { Id } from '../../../src/types/id'
import type { MemberId } from '../../../src/types/numbers'
import { looksLike } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { shopsOf } from '../../identity/accounts/owners'
import { placeOf, roughly } from '../../tools/geography/place'
import { rowsInNamed } from '../../tools/geography/regions'
import { placeWithin } from '../../tools/geography/whereabouts'
import { authorOf, districtOf, linesIn, tagsIn } from './author'
import { toggleLike } from './likes'
import { serviceRecord } from './record'
import { statusOf } from './review'
import { type ServicePost, services } from './tables'

const categories = [
  '管道疏通', '家政保洁', '搬家货运', '水电维修', '家电清洗', '跑腿代办', '家教辅导', '兴趣教学', '宠物照看', '缝补改衣', '上门做饭', '其他',
].map((name, index) => ({ id: index + 1, name }))
const categoryName = (id: number | undefined) => categories.find(category => category.id === id)?.name

declare module '../../core/calls' { interface Areas { service: typeof serviceAnswers } }
export const serviceAnswers = area({
  ugcServiceList: [get(listServices), post(publishService)],
  ugcServiceCategories: get(() => ({ categories })),
  ugcServiceCategoriesAlt: get(() => ({ categories })),
  ugcServiceDetail: [get('/:id', showService), post('/:id/like', toggleLike('service'))],
})

/** On the first page, what the asker's own waits for review stands before all. */
function listServices(call: Call<{ category_id?: Id; district?: string; city?: string } & Paging>) {
  const { store, maybeMember: asker } = call
  const near = placeOf(call)
  const show = (service: ServicePost) => serviceRecord(store, service, near)
  const category = call.number('category_id')
  const { list, ...page } = call.pageOf(services, [
    { status: 1 },
    category ? { categoryName: categoryName(category) ?? '' } : undefined,
    rowsInNamed(services.districtCode, call.text('district', 'city')),
  ], ['-createdAt', '-id'], show)
  const waiting = asker && page.page === 1 ? store.all(services, { status: 2, memberId: asker.id }).map(show) : []
  return { ...page, list: [...waiting, ...list] }
}

interface OfferedService {
  title: string
  description: string
  price_desc?: string
  service_area?: string
  contact_name?: string
  contact_phone?: string
  district_code?: string
  city_code?: string
  service_category_id?: Id
  service_tags?: string[]
}

/** Its owner alone speaks for a shop: whoever else names one in their offer is named first. */
function namesOthersShop(store: Store, memberId: MemberId, words: string): boolean {
  const own = new Set(store.each(shops, shopsOf(store, memberId)).map(({ name }) => looksLike(name)))
  const told = looksLike(words)
  return store.kept(shops).some(shop => {
    const name = looksLike(shop.name)
    return name.length > 2 && told.includes(name) && !own.has(name)
  })
}

function publishService(call: Call<OfferedService>) {
  const author = authorOf(call)
  const title = call.text('title') || refuse('请填写标题')
  const description = call.text('description') || refuse('请填写描述')
  const { price_desc = '', service_area = '', contact_name = '', contact_phone = '' } = linesIn(call, ['price_desc', 'service_area', 'contact_name', 'contact_phone'])
  const districtCode = districtOf(call, author)
  const { id, status } = call.store.add(services, {
    memberId: author.id, title, description, districtCode,
    categoryName: categoryName(call.number('service_category_id')),
    tags: tagsIn(call, 'service_tags'),
    priceText: price_desc,
    area: service_area,
    contactName: namesOthersShop(call.store, author.id, [title, description, contact_name].join(' '))
      ? [`邻居${author.nickname}发布`, contact_name].filter(Boolean).join(' · ') : contact_name || author.nickname,
    contactPhone: contact_phone,
    ...roughly(author.lastPlace ?? placeWithin(call.store, districtCode)),
    status: statusOf(title, description, price_desc, service_area),
  })
  return { id, status }
}

function showService(call: Call) {
  const { store, maybeMember: asker } = call
  const service = store.find(services, call.pathId())
  if (!service || service.status !== 1 && service.memberId !== asker?.id) refuse('内容不存在或已删除')
  const viewCount = service.viewCount + 1
  store.change(services, service.id, { viewCount })
  return serviceRecord(store, { ...service, viewCount }, placeOf(call))
}
