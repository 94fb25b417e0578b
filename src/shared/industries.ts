/** What a shop lives from, in the order in which it is offered. It decides the kind of shop and what the merchant's center offers. */
import type { BusinessType } from '../types/shop'

export interface Industry { code: string; name: string; type: BusinessType; note: string }

export const industries: Industry[] = [
  { code: 'beauty', name: '美容美发', type: 2, note: '理发/美容/SPA，支持会员卡+次卡+期限卡' },
  { code: 'massage', name: '按摩足疗', type: 2, note: '足疗/按摩/采耳，支持会员卡+次卡' },
  { code: 'pet', name: '宠物服务', type: 2, note: '宠物美容/寄养/医疗，支持会员卡+次卡' },
  { code: 'auto', name: '汽车服务', type: 2, note: '洗车/维修/保养，支持会员卡+次卡' },
  { code: 'medical', name: '医疗美容', type: 2, note: '医美/皮肤/齿科，支持会员卡+次卡' },
  { code: 'fitness', name: '健身运动', type: 2, note: '健身/瑜伽/舞蹈，支持期限卡+会员卡' },
  { code: 'education', name: '教育培训', type: 2, note: '培训/辅导/兴趣班，支持次卡+期限卡' },
  { code: 'restaurant', name: '餐饮', type: 4, note: '餐厅/奶茶/小吃，支持会员卡+次卡' },
  { code: 'retail', name: '零售百货', type: 1, note: '便利店/超市/百货，仅收款统计' },
]

export const industryOf = (code: string) => industries.find(industry => industry.code === code)
