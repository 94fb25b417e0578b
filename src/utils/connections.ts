import type { Tone } from '@/components/tints'

export const connectionStates: Record<string, { name: string; tone?: Tone }> = {
  pending: { name: '待授权', tone: 'accent' },
  authorized: { name: '已连接', tone: 'good' },
  paused: { name: '已暂停', tone: 'warn' },
  expired: { name: '已过期', tone: 'warn' },
  revoked: { name: '已解除' },
  error: { name: '异常', tone: 'bad' },
}

const platformIconLetters: Record<string, string> = { keqiyun: 'K', meituan_waimai: 'M', eleme: 'E', douyin: 'D', dianping: 'P' }
export const letterOf = (platform = '') => platformIconLetters[platform] ?? '?'

export const syncNames: Record<string, string> = { product: '商品', trade: '交易', member: '会员', order: '订单' }
