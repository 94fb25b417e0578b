/*
 * Fills shop 1 with a few written entries, and with scripts that the rules make for its best
 * seller and the next best. The products must be there first, which `after` names. With both
 * found, the scripts' use counts run 9, 7, 5, 3, 1.
 */
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { proposeScripts } from './propose'
import { knowledge, scripts } from './tables'

export const after = ['products']

export default function fill(store: Store) {
  const entries: [category: string, title: string, content: string, tags: string][] = [
    ['service', '外带打包', '外带的饮料一律封膜，热饮加杯套，两杯以上给提袋。', '外带,打包'], ['rule', '退换规则', '口味不对当场重做；带走以后凭付款记录两小时内可以退。', '退款,退换'],
    ['faq', '能不能少糖', '可以，少糖、半糖、无糖都不加价。', '少糖,甜度'], ['industry', '茶叶存放', '散茶密封避光，开封后一个月内用完。', '茶叶'],
  ]
  for (const [category, title, content, tags] of entries) store.add(knowledge, { shopId: 1, category, title, content, tags })
  const [first, second] = store.all(products, { shopId: 1, onSale: true }, { order: '-sales', limit: 2 })
  proposeScripts(first, second).forEach((script, index) => store.add(scripts, { ...script, shopId: 1, productId: first.id, scene: 'chat', byAi: true, used: 9 - index * 2 }))
}
