/** The ways from the merchant's center, section by section. */
import {
  ArrowUpRight, Banknote, BookOpenText, CalendarClock, CalendarDays, ChartPie, ClipboardList, CreditCard, Crown, FolderTree, Gift, IdCard, Lightbulb, Mail, Megaphone, MessageCircleMore,
  Package, QrCode, ReceiptText, ScanLine, ScanSearch, Settings, Store, TicketCheck, Trophy, Unplug, UserPlus, Users, Utensils, Volume2, Wallet, WandSparkles,
} from '@lucide/vue'
import type { Component } from 'vue'
import type { Tile } from '@/components/TileGrid.vue'
import type { Tint } from '@/components/tints'
import type { RoutePath } from '@/routes'
import { openPage } from '@/utils/links'

const way = (name: string, sign: Component, tint: Tint, route: RoutePath, count?: number): Tile => ({ name, sign, tint, count, tap: () => openPage(route) })

/** The list in which a shop keeps what it sells. */
export function openProductList(businessType: number) {
  if (businessType === 4) return openPage('pages/merchant/restaurant-product-list')
  return openPage(businessType === 2 || businessType === 3 ? 'pages/merchant/booking-service-list' : 'pages/merchant/ai-product-list')
}

export const smartWays = ({ businessType, letters, showCode }: { businessType: number; letters: number; showCode: () => void }): Tile[] => [
  way('AI会员', Crown, 'blue', 'pages/ai-member/index'),
  way('AI建品', WandSparkles, 'orange', 'pages/merchant/ai-create-product'),
  ...businessType === 1 || businessType === 4 ? [{ name: '商品管理', sign: Package, tint: 'orange', tap: () => openProductList(businessType) } as const] : [],
  way('客户消息', MessageCircleMore, 'blue', 'pages/merchant/customer-msg', letters),
  ...businessType === 4 ? [way('菜品管理', Utensils, 'orange', 'pages/merchant/restaurant-product-list')] : [],
  ...businessType === 2 ? [way('服务管理', CalendarDays, 'orange', 'pages/merchant/booking-service-list')] : [],
  way('经营建议', Lightbulb, 'violet', 'pages/ai-member/advice'),
  way('经营账', BookOpenText, 'green', 'pages/ledger/index'),
  way('AI自媒体', Megaphone, 'violet', 'pages/merchant/ai-posts'),
  { name: '收款码', sign: QrCode, tint: 'green', tap: showCode },
  way('跨店报单', ArrowUpRight, 'cyan', 'pages/merchant/cross-store-pending'),
  way('贡献排行', Trophy, 'cyan', 'pages/merchant/cross-store-ranking'),
  way('报单统计', ClipboardList, 'cyan', 'pages/merchant/cross-store-contribution'),
  way('商品分类', FolderTree, 'orange', 'pages/merchant/product-category'),
  way('中间件', Unplug, 'grey', 'pages/external-connection/index'),
  way('新人券', Gift, 'red', 'pages/merchant/newbie-coupon'),
  way('SEO画像', ScanSearch, 'violet', 'pages/merchant/merchant-seo'),
]

/** None at all without cards or recharge plans, whatever else is on. */
export const cardWays = (has: (feature: string) => boolean): Tile[] => has('member_card') || has('recharge_plan')
  ? [
      ...has('member_card') ? [way('卡模板管理', CreditCard, 'red', 'pages/merchant/card-template-list')] : [],
      ...has('card_verify') ? [way('扫码核销', ScanLine, 'red', 'pages/merchant/card-verify')] : [],
      ...has('recharge_plan') ? [way('充值方案', Banknote, 'green', 'pages/ai-member/recharge-plan')] : [],
    ]
  : []

/** The dashboard of a shop's business leads to its bookings; that of its cards doesn't. */
export const usualWays = (notices: number, showsCards: boolean): Tile[] => [
  ...showsCards ? [way('预约列表', CalendarClock, 'orange', 'pages/merchant/booking-list')] : [],
  way('券码核销', TicketCheck, 'red', 'pages/merchant/coupon-verify'),
  way('AI消费明细', ReceiptText, 'green', 'pages/merchant/wallet'),
  way('红包管理', Wallet, 'red', 'pages/merchant/redpacket-wallet'),
  way('员工推广', UserPlus, 'blue', 'pages/merchant/staff-manage'),
  way('收款播报', Volume2, 'green', 'pages/merchant/payment/voice'),
  way('店铺设置', Settings, 'grey', 'pages/merchant/shop-settings'),
  way('业态设置', Store, 'grey', 'pages/merchant/industry-setting'),
  way('会员列表', Users, 'blue', 'pages/ai-member/member-list'),
  way('客户分析', ChartPie, 'blue', 'pages/merchant/rfm-dashboard'),
  way('会员码', IdCard, 'blue', 'pages/ai-member/member-code'),
  way('站内信', Mail, 'grey', 'pages/merchant/notice-msg', notices),
]
