import { ref } from 'vue'
import { useAction } from '@/composables/action'
import { apiEndpoints } from '@/shared/endpoints'
import type { Reply } from '@/types/reply'
import { apiPost } from '@/utils/api'
import { doneBefore, failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { type CartGroup, type CartItem, groupByShop, sumOf, type useCart } from './use-cart'

const submitRetailBooking = ({ business_id, items }: CartGroup, phone: string) => apiPost(apiEndpoints.bookingRetail, {
  business_id,
  products: items.map(({ product_id, quantity, product_price: price }) => ({ product_id, quantity, price })),
  total_amount: sumOf(items),
  delivery_type: 'self',
  remark: '',
  contact_phone: phone || undefined,
}).catch((): Reply<{ next?: string }> => ({ msg: '网络错误，请重试' }))

/** One order for each shop, one after the other. What was ordered leaves the cart; a refusal stops nobody else's. */
export function useCheckout({ selected, select, remove, reload }: ReturnType<typeof useCart>) {
  const successCount = ref(0)
  /** What didn't go as it was meant, by shop. */
  const notes = ref<string[]>([])
  /** How they get what they ordered: once where it is the same everywhere, else by shop. */
  const steps = ref<string[]>([])
  const showSuccess = ref(false)
  /** By which they want to be called instead of their own. */
  const typedPhone = ref('')

  const nexts = new Map<string, string>()

  async function order(group: CartGroup) {
    const reply = await submitRetailBooking(group, typedPhone.value)
    if (!succeeded(reply)) return void notes.value.push(`${group.business_name}：${failureText(reply, '预订失败，请重试')}`)
    const before = doneBefore(reply)
    if (before) notes.value.push(`${group.business_name}：${before}`)
    successCount.value++
    const { next } = reply.data ?? {}
    if (next) nexts.set(group.business_name, next)
    await Promise.all(group.items.map(takeOut))
  }

  /** A line that can't be taken out now is at least not meant any more. */
  async function takeOut(item: CartItem) {
    select(item, false)
    await remove(item).catch(() => {})
  }

  const { run: checkOut, busy: submitting } = useAction({
    async run() {
      if (!selected.value.length) return ui.showToast('请选择商品')
      if (typedPhone.value && !/^1\d{10}$/.test(typedPhone.value)) return ui.showMissing('请输入正确的手机号')
      successCount.value = 0
      notes.value = []
      nexts.clear()
      for (const group of groupByShop(selected.value)) await order(group)
      const different = new Set(nexts.values())
      steps.value = different.size > 1 ? [...nexts].map(([shop, next]) => `${shop}：${next}`) : [...different]
      await reload()
      return true as const
    },
    loading: '提交预订中...',
    onSuccess() {
      if (successCount.value) showSuccess.value = true
      else void ui.inform({ title: '预订失败', content: notes.value.join('\n') })
    },
  })
  return { checkOut, submitting, successCount, steps, notes, showSuccess, typedPhone }
}
