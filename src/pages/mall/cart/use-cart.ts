import { computed, ref } from 'vue'
import { useLoaded } from '@/composables/loaded'
import { apiEndpoints } from '@/shared/endpoints'
import type { RowOf } from '@/types/call'
import type { Id } from '@/types/id'
import { apiDelete, apiGet, apiPut, recordPath } from '@/utils/api'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export type CartItem = RowOf<'GET /api/cart'>
export interface CartGroup extends Pick<CartItem, 'business_id' | 'business_name' | 'business_type'> { items: CartItem[] }

/** Shops by their number, as the keys of an object come; the lines of each in their own order. */
export function groupByShop(items: CartItem[]): CartGroup[] {
  const groups: Record<Id, CartGroup> = {}
  for (const item of items) {
    const { business_id, business_name, business_type } = item
    groups[business_id] ??= { business_id, business_name, business_type, items: [] }
    groups[business_id].items.push(item)
  }
  return Object.values(groups)
}

export const sumOf = (items: CartItem[]) => items.reduce((sum, { product_price, quantity }) => sum + product_price * quantity, 0)

/** The cart as the town keeps it. Which lines are meant, the phone remembers, also when it loads them again. */
export function useCart() {
  const { record: items, failure, reload } = useLoaded({
    load: () => apiGet(apiEndpoints.cartDetail), read: ({ list }): CartItem[] => list ?? [], fresh: true,
  })
  const leftOut = ref(new Set<Id>())
  const orderable = computed(() => (items.value ?? []).filter(({ obstacle }) => !obstacle))
  const selected = computed(() => orderable.value.filter(({ id }) => !leftOut.value.has(id)))
  const isAllSelected = computed(() => selected.value.length > 0 && selected.value.length === orderable.value.length)

  function select({ id }: CartItem, on: boolean) {
    if (on) leftOut.value.delete(id)
    else leftOut.value.add(id)
  }
  const selectAll = (on: boolean) => items.value?.forEach(item => select(item, on))

  const sending = new Set<Id>()
  /** The number changes at the tap; the town hears the last one, and has the last word. */
  async function setQuantity(item: CartItem, quantity: number) {
    let kept = item.quantity
    item.quantity = quantity
    if (sending.has(item.id)) return
    sending.add(item.id)
    try {
      while (item.quantity !== kept) {
        const wanted = item.quantity
        const reply = await apiPut(recordPath('cartUpdate', item.id), { quantity: wanted })
        if (!succeeded(reply)) throw failureText(reply, '更新失败')
        kept = wanted
      }
    } catch (cause) {
      item.quantity = kept
      ui.showToast(failureText(cause, '更新失败'))
    } finally {
      sending.delete(item.id)
    }
  }

  async function remove({ id }: CartItem) {
    const reply = await apiDelete(recordPath('cartDelete', id)).catch(() => { throw '删除失败' })
    if (succeeded(reply)) items.value = items.value?.filter(item => item.id !== id)
    return reply
  }
  return { items, failure, reload, selected, isAllSelected, select, selectAll, setQuantity, remove }
}
