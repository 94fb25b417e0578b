import type { Id } from './id'

export interface KnowledgeEntry { id: Id; category: string; title: string; content?: string; tags?: string; created_at?: string; ai_generated?: boolean }

export interface ProductScript {
  id: Id
  product_id?: Id
  product_name?: string
  script_type: string
  content?: string
  scene?: string
  usage_count?: number
  ai_generated?: boolean
}
