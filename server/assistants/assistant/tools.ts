/** What the language model can look up for a resident: what anybody may see in the town, and what is theirs. */
import { jsonSchema, tool, type ToolSet } from 'ai'
import { couponLine, couponOfferText } from '../../../src/shared/coupon'
import { distanceBetween, distanceText } from '../../../src/shared/format'
import type { ChatSuggestion } from '../../../src/types/chat'
import { yuanWords } from '../../billing/money/amounts'
import { productText } from '../../catalog/products/in-words'
import type { Product } from '../../catalog/products/tables'
import { searchAmong, wantedIn } from '../../catalog/shops/search'
import type { Shop } from '../../catalog/shops/tables'
import { dayOf } from '../../core/town-time'
import { ownTurn } from '../../core/turns'
import type { Post } from '../../messaging/community/tables'
import { ofShop, reviews } from '../../messaging/reviews/tables'
import { needOf } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { howInApp } from '../mind/how-in-app'
import { lookUpTool } from '../records/look-up'
import { fixed, tellOne } from './abilities/ability'
import type { Asker } from './asker'
import { type Note, noteIn, noteOfService, noteWords } from './community/notes'
import { FAR } from './find/find'
import { linesFor } from './find/lines'
import { productsOf, shopOf } from './find/town'
import { closedNamed, shopsNamed } from './hear/names'
import { worthOf } from './own/coupon-use'
import { couponsHeld } from './own/held'
import { pagesOf } from './own/records'
import { isKnown } from './own/shops'
import { tablesOf } from './own/tables'
import { tellClosed } from './tell/closed'
import { heldAt } from './tell/lists'
import { distanceWords, hoursWords } from './tell/shop-words'

const [SHOPS, GOODS, LINES, POSTS, FEW] = [8, 15, 80, 15, 4]

/** The first of them, and how many there are: nothing is cut in silence. */
const some = <Row, Told>(rows: readonly Row[], most: number, tell: (row: Row) => Told) => ({ ...rows.length > most && { only: `共${rows.length}条，只列出${most}条` }, rows: rows.slice(0, most).map(tell) })

/** What it wrote for today holds, whatever its usual hours are. */
const writtenToday = (shop: Shop, asker: Asker) => linesFor(shop, asker).filter(({ days }) => days && days.from <= dayOf() && days.to >= dayOf()).map(({ text }) => text).join('；')

const shopText = (shop: Shop, asker: Asker) => ({
  ...writtenToday(shop, asker) && { written_for_today: writtenToday(shop, asker) },
  name: shop.name, tags: shop.tags.join('、'), now: hoursWords(shop, asker.now), hours: shop.hours, away: distanceWords(shop, asker),
  ...shop.averageSpend && { per_head: `${yuanWords(shop.averageSpend)}元` }, phone: shop.phone,
})

const kinds: Partial<Record<Post['type'], string>> = { 2: '通知', 3: '招聘招工', 4: '求职', 5: '优惠活动', 6: '二手转让' }

const noteText = (note: Note, kind: string, day: string) => `${dayOf(day)}发，${kind}；${noteWords(note)}`.slice(0, 500)

/** Buttons that belong to something that was looked up. */
export interface Lead { about: string; chips: ChatSuggestion[] }

const words = { type: 'array' as const, items: { type: 'string' as const } }

/** `leads` gathers the buttons that belong to what was looked up, each with the text that it is about. */
export function toolsFor(asker: Asker, leads: Lead[]): ToolSet {
  const { town, store } = asker
  const nameOf = (id?: Shop['id'] | null) => shopOf(town, id ?? undefined)?.name ?? ''
  const notes = () => [
    ...town.posts.toSorted((a, b) => b.createdAt.localeCompare(a.createdAt)).map(post => noteText(noteIn(store, post), [kinds[post.type] ?? '帖子', nameOf(post.shopId)].filter(Boolean).join('，'), post.createdAt)),
    ...town.services.map(service => noteText(noteOfService(service), '上门服务', service.createdAt)),
  ]
  // 陪护 is what a neighbour calls 陪老人看病, and 泡温泉 stands in a post as 温泉.
  const meantBy = (word: string) => [word, ...needOf(word)?.neighbours ?? [], ...word.length > 2 ? [word.slice(-2)] : []]
  const notesOn = (given: string[]) => { const all = given.flatMap(meantBy); return notes().filter(line => all.some(word => line.includes(word))) }
  return {
    search_town: tool({
      description: '在本地的商家、他们卖的东西和街坊发的里面找。每个词一项，写最普通的说法：火锅、理发、奶茶、停车、充电宝。',
      inputSchema: jsonSchema<{ words: string[] }>({ type: 'object', required: ['words'], properties: { words } }),
      async execute(given) {
        const [shops, goods, written, unwritten] = [new Set<Shop>(), new Set<Product>(), new Set<Shop | Product>(), [] as string[]]
        for (const word of given.words) {
          // Each takes a while in a big town.
          await ownTurn()
          for (const { row } of searchAmong(store, 'shop', town.shops, wantedIn(word))) shops.add(row)
          for (const { row } of searchAmong(store, 'product', town.products, wantedIn(word))) goods.add(row)
          const exact = [...searchAmong(store, 'shop', town.shops, [[word]]), ...searchAmong(store, 'product', town.products, [[word]])]
          for (const { row } of exact) written.add(row)
          if (!exact.length) unwritten.push(word)
        }
        const isNear = (shop?: Shop) => !asker.place || !shop || distanceBetween(asker.place, shop) < FAR
        /** What is far away comes last, and not at all where it only means the same as the word. */
        const nearFirst = <Row extends Shop | Product>(rows: Set<Row>, shopFor: (row: Row) => Shop | undefined): Row[] => {
          const [near, far] = [true, false].map(wanted => [...rows].filter(row => isNear(shopFor(row)) === wanted))
          return near.length ? [...near, ...far.filter(row => written.has(row))] : far
        }
        return {
          ...unwritten.length && { note: `没有店直接写着“${unwritten.join('、')}”${shops.size + goods.size ? '，下面是按意思找到的，合不合适看他们写的' : ''}` },
          shops: some(nearFirst(shops, shop => shop), SHOPS, shop => shopText(shop, asker)), goods: some(nearFirst(goods, ({ shopId }) => shopOf(town, shopId)), GOODS, product => `${productText(product)}（${nameOf(product.shopId)}）`),
          neighbours: some(notesOn(given.words), FEW, text => text.slice(0, 200)), ...shops.size && heldAt([...shops], asker) && { your_coupons: heldAt([...shops], asker) },
        }
      },
    }),
    about_shop: tool({
      description: '一家店的一切：菜单和价格、营业时间、地址、能不能停车或带宠物、公告、师傅、券、会员卡、评价。',
      inputSchema: jsonSchema<{ name: string }>({ type: 'object', required: ['name'], properties: { name: { type: 'string' } } }),
      execute({ name }) {
        const shop = town.shops.find(one => one.name === name) ?? shopsNamed(town, name).at(0)?.shop
        const [closed] = shop ? [] : closedNamed(asker, name)
        if (!shop) return closed ? tellClosed(closed.shop).text : '没有这家店，先用 search_town 找'
        const told = store.all(reviews, ofShop(shop.id), { order: '-createdAt' })
        return {
          ...shopText(shop, asker), address: shop.address, sells: productsOf(town, shop.id).map(productText),
          tells: some(linesFor(shop, asker).filter(({ from }) => from !== 'goods'), LINES, ({ text, days, day }) => day ? `${text}（${days ? `说的是${[...new Set([days.from, days.to])].join('到')}，` : ''}${day}写的）` : text),
          offers: asker.offers.filter(({ business_id }) => business_id === shop.id).map(couponLine),
          ...isKnown(asker) && { your_coupons: couponsHeld(asker).filter(({ shopId }) => !shopId || shopId === shop.id).map(coupon => `${coupon.title}（${couponOfferText(worthOf(coupon))}）`) },
          reviews: some(told, SHOPS, ({ score, content }) => `${score}分：${content}`),
        }
      },
    }),
    neighbours: tool({
      description: '街坊在社区里发的：帖子、通知、招聘、求职、优惠活动、二手、上门服务。不写词就是最新的。',
      inputSchema: jsonSchema<{ words?: string[] }>({ type: 'object', properties: { words } }),
      execute(given) {
        return some(given.words?.length ? notesOn(given.words) : notes(), POSTS, line => line)
      },
    }),
    offers_now: tool({
      description: '他现在能领的券和红包', inputSchema: jsonSchema<object>({ type: 'object', properties: {} }),
      execute: () => some(asker.offers, GOODS, offer => [couponLine(offer), nameOf(offer.business_id as Shop['id']) || '全城通用', offer.distance && `离你${distanceText(offer.distance)}`].filter(Boolean).join('，')),
    }),
    how_in_app: howInApp(fixed, (name, text) => {
      const told = tellOne(name, asker, { text, words: text, said: read(text) })
      if (told) leads.push({ about: told.text, chips: told.suggestions })
      return told?.text
    }),
    ...isKnown(asker) && { own_records: lookUpTool(tablesOf(asker, '卡'), asker.member.createdAt, (table, found) => leads.push({ about: found, chips: pagesOf(table) })) },
  }
}
