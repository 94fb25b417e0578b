/** What the AI's advice would write. */
export const templates: Record<string, { title: string; content: string } | undefined> = {
  recall: { title: '老客专属召回券', content: '亲爱的会员，好久不见！小店近期上新了多款好物，特为您准备了一张专属召回券。点击查看详情，期待您的再次光临！' },
  birthday: { title: '🎂 生日快乐！专属礼遇', content: '今天是您的生日，祝您生日快乐，万事胜意！小店为您准备了一份生日惊喜，期待您的光临～' },
}
