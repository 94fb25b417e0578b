import type { RowOf } from '@/types/call'

export type Category = RowOf<'GET /api/product-category/list'>

const sources: Record<number, string> = { 1: '模板创建', 2: 'AI生成' }
export const sourceName = ({ source = 0 }: Category) => sources[source] ?? '手动创建'

export const LONGEST_NAME = 20

interface Created { created_count: number }
export const createdText = ({ data }: { data?: Created }) => `成功创建 ${data?.created_count ?? 0} 个分类`
