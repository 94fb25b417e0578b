/** The outside services that a shop can be linked to. They can't be reached from here: what they would send is simulated, and says so. So only the sample's town offers them. */
import { isSampleTown } from '../../core/sample'
import type { Store } from '../../core/store'

interface OutsideService {
  key: string
  name: string
  type: 'pos' | 'food_delivery' | 'group_buy' | 'review'
  icon: string
  desc: string
  /** Other backends say it here. */
  description?: string
  authMode?: 'qrcode' | 'oauth2' | 'appkey'
}

const services: OutsideService[] = [
  { key: 'keqiyun', name: '客七云收银', type: 'pos', icon: 'K', desc: '门店收银流水与商品', authMode: 'qrcode' },
  { key: 'meituan_waimai', name: '外卖平台甲', type: 'food_delivery', icon: 'M', desc: '外卖订单与菜品', authMode: 'oauth2' },
  { key: 'eleme', name: '外卖平台乙', type: 'food_delivery', icon: 'E', desc: '外卖订单与菜品', authMode: 'oauth2' },
  { key: 'douyin', name: '短视频团购', type: 'group_buy', icon: 'D', desc: '团购券与核销', authMode: 'appkey' },
  { key: 'dianping', name: '点评平台', type: 'review', icon: 'P', desc: '评价与到店' },
]
export const servicesIn = (store: Store) => isSampleTown(store) ? services : []
export const serviceOf = (key: string) => services.find(service => service.key === key)
