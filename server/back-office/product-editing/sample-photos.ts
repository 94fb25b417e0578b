/** What stands on the sample photos of a shelf, a menu and a price list: they are drawn from it, and read back as it. */

export interface ShelfItem { name: string; /** In yuan; one tag lacks it. */ price?: number; spec: string; unit: string; /** As in "item-jar-2". */ picture: string }
interface MenuItem { name: string; price: number; spec?: string; unit?: string; description?: string; tastes?: string[] }
interface PriceListItem { name: string; price: number; minutes: number; description?: string }

export const shelf: ShelfItem[] = [
  { name: '东北珍珠米', price: 45.9, spec: '5kg', unit: '袋', picture: 'item-sack-2' },
  { name: '散养土鸡蛋', price: 26.8, spec: '15枚', unit: '盒', picture: 'item-eggs-4' },
  { name: '野桂花蜜', price: 39.8, spec: '500g', unit: '瓶', picture: 'item-jar-0' },
  { name: '艾草香皂', price: 15.5, spec: '三块装', unit: '盒', picture: 'item-soap-3' },
  { name: '高山云雾茶', price: 68, spec: '100g', unit: '罐', picture: 'item-tin-1' },
  { name: '帆布购物袋', spec: '加厚', unit: '个', picture: 'item-bag-5' },
]

export const menu: MenuItem[] = [
  { name: '红烧肉', price: 38, spec: '大份', description: '五花肉小火慢炖' },
  { name: '剁椒鱼头', price: 68, tastes: ['微辣', '中辣', '特辣'] },
  { name: '辣椒炒肉', price: 32, tastes: ['微辣', '中辣'] },
  { name: '清炒时蔬', price: 18 },
  { name: '排骨藕汤', price: 48, unit: '锅', description: '粉藕煨足三小时' },
  { name: '手工水饺', price: 22, spec: '15个', unit: '盘' },
  { name: '米饭', price: 2, unit: '碗' },
]

export const priceList: PriceListItem[] = [
  { name: '洗剪吹', price: 48, minutes: 45 },
  { name: '儿童剪发', price: 30, minutes: 30 },
  { name: '纹理烫', price: 268, minutes: 150, description: '含洗剪' },
  { name: '植物染发', price: 298, minutes: 120, description: '短发，长发另加' },
  { name: '头皮护理', price: 128, minutes: 60 },
]
