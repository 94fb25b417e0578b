import type { DailyAdvice, ShopStats } from './records'

/** The word on the advice's badge goes by the figures, whoever wrote the advice. */
export function adviceType({ total_members, total_products, today_income }: ShopStats): string {
  if (!total_members && total_products > 0) return '会员拓展'
  return today_income > 0 ? '营收增长' : '经营建议'
}

/** The advice of the day; what it leaves open is said from the figures alone. */
export const adviceTexts = (stats: ShopStats, advice?: DailyAdvice) => ({ title: advice?.title || titleOf(stats), content: advice?.content || contentOf(stats) })

function titleOf({ total_members, total_products, today_income }: ShopStats): string {
  if (!total_members && total_products > 0) return '🎯 当务之急：发展首批会员'
  if (today_income > 0) return '🔥 今日已有进账，趁热打铁！'
  return total_products > 5 ? '💡 商品已就位，缺的是人气' : '📊 经营诊断报告'
}

function contentOf({ total_members: members, total_products: products, total_income }: ShopStats): string {
  const income = Number(total_income) || 0
  if (!members && products > 0) return `您有${products}款商品在线，但会员数为0。建议：① 引导到店客户扫码注册，首单立减3-5元；② 在收银台放置会员码立牌；③ 分享店铺链接到朋友圈，好友注册即送优惠券。首批50个会员是破局关键！`
  if (income > 0 && !members) return `已有${income}元营收，说明有客户认可您的商品。现在最该做的是把一次性客户变成长期会员——注册送5元券，下次消费满20可用，复购率提升40%以上。`
  if (products > 5 && members > 0) return `${products}款商品、${members}位会员，基础盘已建好。建议：① 分析会员消费偏好，精准推送优惠；② 设置满赠活动提升客单价；③ 利用AI创建商品快速上新保持新鲜感。`
  return '完善店铺信息后，AI将为您生成专属经营建议。'
}
