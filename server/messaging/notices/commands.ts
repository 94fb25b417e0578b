import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { sendNotice } from '.'

export default {
  notice: {
    usage: '店铺 标题 文字…',
    does: '只在示例城市里：一家店给所有会员发通知',
    run(backend, shopName, title, ...words) {
      if (!isSampleTown(backend.store)) refuse('只有示例城市能这样试。这里由商户自己在App里发通知。您要写信给商户：npm run town -- tell 店铺 system 标题 文字')
      const shop = shopNamed(backend, shopName)
      if (!title || !words.length) refuse('请写上标题和文字，中间空一格。')
      return `${shop.name} 给${sendNotice(backend, shop, { title, text: words.join(' ') })}位会员发了通知。`
    },
  },
} satisfies Commands
