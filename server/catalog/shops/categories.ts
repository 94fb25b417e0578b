/** The kinds of shops, in the order in which they are offered. The phone knows the first sixteen itself, for when it can't ask. */
export const shopCategories = [
  { id: 17, name: '餐饮美食', icon: 'utensils' },
  { id: 18, name: '奶茶咖啡', icon: 'coffee' },
  { id: 19, name: '蛋糕甜品', icon: 'birthday-cake' },
  { id: 20, name: '白酒红酒', icon: 'wine-glass' },
  { id: 21, name: '家居建材', icon: 'home' },
  { id: 22, name: '丽人美发', icon: 'cut' },
  { id: 23, name: '教育培训', icon: 'book' },
  { id: 24, name: '亲子母婴', icon: 'baby' },
  { id: 25, name: '休闲娱乐', icon: 'film' },
  { id: 26, name: '旅游度假', icon: 'plane' },
  { id: 27, name: '汽车服务', icon: 'car' },
  { id: 28, name: '水果零食', icon: 'apple-alt' },
  { id: 29, name: '服装鞋包', icon: 'tshirt' },
  { id: 30, name: '婚庆摄影', icon: 'camera' },
  { id: 31, name: '本地服务', icon: 'wrench' },
  { id: 32, name: '珠宝妆品', icon: 'gem' },
  { id: 4, name: '购物零售', icon: 'shopping-bag' },
] as const

export type CategoryId = typeof shopCategories[number]['id']

/** Ids that the phone's list of shops still has on its chips. */
const otherIds: Record<number, CategoryId> = { 13: 17, 14: 25, 15: 23, 16: 19, 75: 28, 76: 22 }

export const categoryIdOf = (asked: number | undefined) => asked && (otherIds[asked] ?? asked)
export const categoryName = (id: number): string => shopCategories.find(category => category.id === id)?.name ?? ''
