/** Where the app has its pages. */
import type { Question } from '../question'

/** What stands where in the merchant's center, by the names on its tiles. */
export const places: Record<string, string[]> = {
  '在商户中心的“智慧功能”里': ['AI会员', 'AI建品', '商品管理', '客户消息', '经营建议', '经营账', 'AI自媒体', '收款码', '跨店报单', '贡献排行', '报单统计', '商品分类', '中间件', '新人券', 'SEO画像'],
  '在商户中心的“会员卡管理”里': ['卡模板管理', '扫码核销', '充值方案'],
  '在商户中心的“常用功能”里': ['券码核销', 'AI消费明细', '红包管理', '员工推广', '收款播报', '店铺设置', '业态设置', '会员列表', '客户分析', '会员码', '站内信'],
  '在“生意Marrowind”的“快捷入口”里': ['AI管家', 'AI军师', '生意经', '标签', '知识库', '话术库', '扫码导购'],
}

/** Who names a tile hears in which part it stands. */
export function findPlace({ words }: Question): string | undefined {
  const [where, names] = Object.entries(places).find(([, names]) => names.some(name => words.includes(name))) ?? []
  return where && `“${names!.find(name => words.includes(name))}”${where}，往下拉就能看到。没看到的话，先看“业态设置”里选对行业没有。`
}
