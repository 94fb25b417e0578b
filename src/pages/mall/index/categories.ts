/** The kinds of shops as the mall shows them, each under a picture of its trade. */
import type { Id } from '@/types/id'

export interface Category { id: Id; name: string; icon: string }

const icons: Record<string, string> = {
  utensils: '🍜', coffee: '☕️', 'birthday-cake': '🎂', 'wine-glass': '🍷', home: '🏠', cut: '💇', book: '📚', baby: '👶',
  plane: '✈️', car: '🚗', 'apple-alt': '🍎', tshirt: '👕', camera: '📷', wrench: '🔧', gem: '💎', film: '🎮',
}
export const iconOf = (word: string) => icons[word] ?? '📋'

/** What stands there while the town can't be asked. */
export const usualCategories: Category[] = [
  { id: 17, name: '餐饮美食', icon: '🍜' },
  { id: 18, name: '奶茶咖啡', icon: '☕️' },
  { id: 19, name: '蛋糕甜品', icon: '🎂' },
  { id: 20, name: '白酒红酒', icon: '🍷' },
  { id: 21, name: '家居建材', icon: '🏠' },
  { id: 22, name: '丽人美发', icon: '💇' },
  { id: 23, name: '教育培训', icon: '📚' },
  { id: 24, name: '亲子母婴', icon: '👶' },
  { id: 25, name: '休闲娱乐', icon: '🎮' },
  { id: 26, name: '旅游度假', icon: '✈️' },
  { id: 27, name: '汽车服务', icon: '🚗' },
  { id: 28, name: '水果零食', icon: '🍎' },
  { id: 29, name: '服装鞋包', icon: '👕' },
  { id: 30, name: '婚庆摄影', icon: '📷' },
  { id: 31, name: '本地服务', icon: '🔧' },
  { id: 32, name: '珠宝妆品', icon: '💎' },
]

const ON_A_PAGE = 10

export const pagesOf = (categories: Category[]): Category[][] =>
  Array.from({ length: Math.ceil(categories.length / ON_A_PAGE) }, (_, page) => categories.slice(page * ON_A_PAGE, (page + 1) * ON_A_PAGE))
