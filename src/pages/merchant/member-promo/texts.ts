/** Ready words for winning members. */
import type { Tone } from '@/components/tints'

export const scriptsOf = (shopName: string): { tag: string; text: string; tone: Tone }[] => [
  { tag: '首单优惠', text: `🎉 扫码加入【${shopName}】会员，首次消费立减5元！老顾客专属福利，快来领取～`, tone: 'money' },
  { tag: '生日特权', text: `🎂 加入【${shopName}】会员，生日当天免费领专属福利！填写生日就有惊喜，快来注册吧～`, tone: 'warn' },
  { tag: '积分累积', text: `⭐ 成为【${shopName}】会员，每笔消费自动记录，积分越多优惠越大！扫码立即加入～`, tone: 'good' },
  { tag: '简单直接', text: `👆 扫这个码，3秒成为【${shopName}】会员，以后消费自动记录，还有专属优惠！`, tone: 'accent' },
]

export const guide = [
  { title: '收银台放置立牌', text: '打印入会二维码，贴在收银台或门店显眼处' },
  { title: '朋友圈推广', text: '复制上方话术+二维码，发到朋友圈吸引老顾客入会' },
  { title: '顾客付款后引导', text: '顾客付款后口头引导："扫这个码加入会员，下次来有优惠"' },
  { title: '社群推广', text: '分享到微信群/顾客群，让更多人看到' },
]
