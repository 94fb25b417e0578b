/** Where a member's tags come from, for merchants who meet them for the first time. */
export const kinds = [
  { name: 'RFM标签（系统自动）', lines: ['• R-最近消费：7天内/30天内/90天内', '• F-消费频率：高频/中频/低频', '• M-消费金额：高价值/中价值/低价值'] },
  { name: '行为标签（系统自动）', lines: ['• 连续3周活跃、客单价上升、偏好时段等'] },
  { name: '自定义标签（商户手动）', lines: ['• VIP、挑食辣、生日月等'] },
  { name: '生命周期标签', lines: ['• 新会员 → 活跃 → 忠诚 → 沉睡 → 流失'] },
]
