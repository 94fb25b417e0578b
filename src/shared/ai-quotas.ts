/** The AI's metered features: what each is called, and what a pack of more uses costs, in yuan. The backend charges what the phone shows. */
export const aiQuotas = {
  ai_advisor: { name: 'AI军师', packPrice: 19 },
  ai_chat: { name: 'AI对话', packPrice: 19 },
  ai_marketing: { name: 'AI执行', packPrice: 29 },
  chat_sessions: { name: 'AI客服', packPrice: 29 },
  inbox_messages: { name: '站内信', packPrice: 19 },
  ai_create_product: { name: 'AI建品', packPrice: 29 },
  ai_scripts: { name: 'AI话术', packPrice: 19 },
  ai_member_tags: { name: 'AI标签', packPrice: 9 },
}
export type QuotaKey = keyof typeof aiQuotas

/** What the AI does with them. */
export const aiScenes = {
  coupon: 'AI发券', push: 'AI推送', recall: 'AI召回', post: 'AI自媒体', profile: 'SEO画像',
  summary: '经营总结', compass: '罗盘解读', strategy: '策略推荐', roi: 'ROI预测', sleep_detect: '沉睡识别',
  retail: 'AI建零售品', menu: 'AI建菜品', service: 'AI建服务',
  generate: 'AI话术生成', auto_tag: 'AI打标', chat: 'AI对话', query: 'AI问数', reply: 'AI客服', notice: '站内信',
}
export type Scene = keyof typeof aiScenes
