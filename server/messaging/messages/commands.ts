import { refuse } from '../../core/call'
import { type Commands, heardBy, shopNamed } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { answerLast } from '.'

export default {
  answer: {
    usage: '店铺 文字…',
    does: '只在示例城市里：一家店回复最近给它写信的居民',
    run(backend, shopName, ...words) {
      if (!isSampleTown(backend.store)) refuse('只有示例城市能这样试。这里由商户自己在App里回复。')
      const shop = shopNamed(backend, shopName)
      const text = words.join(' ') || refuse('请在店铺后面写上回复的文字。')
      const { member, phones } = answerLast(backend, shop.id, text) ?? refuse(`还没有人给 ${shop.name} 写过信。`)
      return `${shop.name} 回复了 ${member?.nickname}，${heardBy(phones)}。`
    },
  },
} satisfies Commands
