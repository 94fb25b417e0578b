/** The words for a score from 0 to 100. */
export const levelText = (score = 0) => score >= 70 ? '高' : score >= 40 ? '中' : '低'

export const paymentNames: Record<string, string> = { wechat: '微信', alipay: '支付宝', cash: '现金', card: '银行卡' }
