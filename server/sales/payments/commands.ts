import { inFen } from '../../billing/money/amounts'
import { refuse } from '../../core/call'
import { type Commands, heardBy, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { openPayment, settlePayment } from './settle'

export default {
  pay: {
    usage: '店铺 金额 [alipay]',
    does: '只在示例城市里：一家店收到一笔付款，默认用微信',
    run(backend, shopName, inYuan, channel = 'wechat') {
      if (!isSampleTown(backend.store)) refuse('只有示例城市能这样试，真的城市里不能编造付款。')
      const shop = shopNamed(backend, shopName)
      const amount = inFen(Number(inYuan))
      if (!(amount > 0)) refuse('多少钱？请只写数字，例如 20')
      if (channel !== 'wechat' && channel !== 'alipay') refuse('付款方式请写 wechat 或 alipay。')
      const phones = settlePayment(backend, openPayment(backend.store, { shopId: shop.id, amount, channel }))
      return `${shop.name} 收到 ¥${amount / 100}，${heardBy(phones)}。`
    },
  },
} satisfies Commands
