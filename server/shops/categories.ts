/** The kinds of shops, in the order in which they are offered. The phone's shop list names most of these ids itself. */
export const shopCategories = [
  { id: 13, name: '餐饮美食', icon: 'utensils' },
  { id: 17, name: '奶茶咖啡', icon: 'coffee' },
  { id: 16, name: '蛋糕甜品', icon: 'birthday-cake' },
  { id: 75, name: '水果零食', icon: 'apple-alt' },
  { id: 4, name: '购物零售', icon: 'tshirt' },
  { id: 76, name: '丽人美发', icon: 'cut' },
  { id: 14, name: '休闲娱乐', icon: 'film' },
  { id: 2, name: '生活服务', icon: 'wrench' },
  { id: 24, name: '亲子母婴', icon: 'baby' },
  { id: 15, name: '教育培训', icon: 'book' },
] as const

export type CategoryId = typeof shopCategories[number]['id']

export const categoryName = (id: number): string => shopCategories.find(category => category.id === id)?.name ?? ''
