import type { Id } from './id'

/** An outside service that a shop can be linked to. */
export interface OutsideService { key: string; name: string; type: string; icon?: string; desc?: string; description?: string; authMode?: string }

export interface Connection {
  platform_name: string
  platform_type?: string
  platformInfo?: { name?: string }
  status: string
  sync_enabled?: boolean
  is_primary?: boolean
  auth_at?: string
  token_expire_at?: string
  last_sync_trade_at?: string
  total_synced_products?: number
  total_synced_trades?: number
  total_synced_members?: number
  total_synced_orders?: number
}

export interface SyncLogEntry {
  id: Id
  created_at?: string
  platform_name?: string
  sync_type: string
  status: string
  synced_count?: number
  duration_ms?: number
  error_message?: string
}
