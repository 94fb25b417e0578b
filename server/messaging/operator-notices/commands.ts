import { gte } from 'drizzle-orm'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm, shopNamed } from '../../core/commands'
import { dayOf, startOf } from '../../core/town-time'
import { merchants } from '../../identity/accounts/tables'
import { noticeKinds, operatorNotices } from './tables'

export default {
  tell: {
    usage: `店铺|all ${noticeKinds.join('|')} 标题 文字…`,
    does: '给一家店的商户写信，all 是所有商户。system 系统，activity 活动，policy 规则，other 其他。标题里有空格，就用英文单引号括起来',
    run(backend, shopName, kind, title, ...words) {
      const known = noticeKinds.find(name => name === kind) ?? refuse('请在店铺后面写上信的类型：system（系统）、activity（活动）、policy（规则）或 other（其他）。')
      const text = words.join(' ') || refuse('请写上标题和文字，中间空一格。')
      const { store } = backend
      const shop = shopName === 'all' ? undefined : shopNamed(backend, shopName)
      const shopIds = shop ? [shop.id] : [...new Set(store.all(merchants).map(({ shopId }) => shopId))]
      const notice = { kind: known, title: title!, text }
      const whom = shop ? `${shop.id} ${shop.name}` : `所有商户（${shopIds.length}家店）`
      const letter = `：\n标题：${title}\n正文：${text}`
      const sent = store.count(operatorNotices, [{ ...notice, shopId: shopIds }, gte(operatorNotices.at, startOf(dayOf()))])
      // Unless it stands in quotes, the terminal itself takes what follows a "&", and hundreds read half a sentence.
      if (sent || !shop) mustConfirm(`要给 ${whom} 写信，发出以后不能收回${sent ? `；今天已经有${sent}家店收到过同样的信` : ''}${letter}`)
      for (const shopId of shopIds) store.add(operatorNotices, { shopId, ...notice })
      return `已发给 ${whom}${letter}`
    },
  },
} satisfies Commands
