/** Ready words for winning members: they promise what this shop gives to whoever joins it now, and nothing else. */
import type { Tone } from '@/components/tints'
import type { DataOf } from '@/types/call'

type Benefit = DataOf<'GET /api/member-onboarding/join-preview'>['benefits'][number]

const promises: Record<Benefit['kind'], { tag: string; tone: Tone; text: (shopName: string, what: string) => string }> = {
  redpacket: { tag: '入会红包', tone: 'money', text: (shopName, what) => `🧧 扫码加入【${shopName}】会员，就有入会红包：${what}～` },
  coupon: { tag: '首单优惠', tone: 'warn', text: (shopName, what) => `🎉 扫码加入【${shopName}】会员，马上送您一张「${what}」，快来领取～` },
  birthday: { tag: '生日特权', tone: 'good', text: (shopName, what) => `🎂 加入【${shopName}】会员，过生日有惊喜：${what}～` },
}

export const scriptsOf = (shopName: string, benefits: Benefit[]): { tag: string; text: string; tone: Tone }[] => [
  ...benefits.map(({ kind, description }) => ({ ...promises[kind], text: promises[kind].text(shopName, description) })),
  { tag: '简单直接', text: `👆 扫这个码，3秒成为【${shopName}】会员，以后消费自动记录！`, tone: 'accent' },
]

export const guideOf = (benefits: Benefit[]) => [
  { title: '收银台放置立牌', text: '打印入会二维码，贴在收银台或门店显眼处' },
  { title: '朋友圈推广', text: '复制上方话术+二维码，发到朋友圈吸引老顾客入会' },
  { title: '顾客付款后引导', text: `顾客付款后口头引导："扫这个码加入会员${benefits.some(({ kind }) => kind === 'coupon') ? '，下次来有优惠' : ''}"` },
  { title: '社群推广', text: '分享到微信群/顾客群，让更多人看到' },
]
