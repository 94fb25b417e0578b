import { inFen } from '../../billing/money/amounts'
import { refuse } from '../../core/call'
import { type Commands, heardBy, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { openPayment, settlePayment } from './settle'

export default {
  pay: {
    usage: 'SHOP YUAN [alipay]',
    does: 'in the sample’s town: a payment reaches a shop, by WeChat unless said otherwise',
    run(backend, shopName, inYuan, channel = 'wechat') {
      if (!isSampleTown(backend.store)) refuse('In a real town nobody’s money is invented.')
      const shop = shopNamed(backend, shopName)
      const amount = inFen(Number(inYuan))
      if (!(amount > 0)) refuse('How much? Give an amount in yuan.')
      if (channel !== 'wechat' && channel !== 'alipay') refuse('A payment comes by wechat or alipay.')
      const phones = settlePayment(backend, openPayment(backend.store, { shopId: shop.id, amount, channel }))
      return `${shop.name} was paid ¥${amount / 100}; ${heardBy(phones)}.`
    },
  },
} satisfies Commands
