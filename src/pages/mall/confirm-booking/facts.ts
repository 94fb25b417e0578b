import { maskPhone } from '@/shared/format'
import type { FoodMode, OrderData } from '@/types/order'

export const foodModes: Record<FoodMode, string> = { takeout: '外卖配送', dinein: '堂食预订', pickup: '到店自取' }

/** What was chosen, in the words of its kind of shop, and the number that goes with it. */
export function factsOf(order: OrderData, phone = ''): { name: string; value: string }[] {
  const { foodMode, bookingDate, bookingTime } = order
  const rows: Record<number, [name: string, value: string | false | null | undefined][]> = {
    1: [['配送方式', order.deliveryType === 'self' ? '到店自取' : '同城配送']],
    2: [['预约日期', bookingDate], ['预约时间', bookingTime], ['选择技师', order.technician_id ? '已选' : '']],
    3: [['上门日期', bookingDate], ['上门时间', bookingTime], ['服务地址', order.address || '未填写']],
    4: [
      ['用餐方式', foodMode && foodModes[foodMode]], ['预约日期', bookingDate], [foodMode === 'pickup' ? '取餐时间' : '用餐时间', bookingTime],
      ['用餐人数', order.people ? `${order.people} 人` : ''], ['口味偏好', order.taste], ['加料', order.addons?.join('、')],
    ],
  }
  return [...rows[order.business_type] ?? [], ['规格', order.spec?.name] as const, ['联系电话', maskPhone(phone)] as const, ['备注', order.note] as const].flatMap(([name, value]) => value ? [{ name, value }] : [])
}
