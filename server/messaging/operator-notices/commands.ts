import { gte } from 'drizzle-orm'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm, shopNamed } from '../../core/commands'
import { dayOf, startOf } from '../../core/town-time'
import { merchants } from '../../identity/accounts/tables'
import { noticeKinds, operatorNotices } from './tables'

export default {
  tell: {
    usage: `SHOP|all ${noticeKinds.join('|')} TITLE TEXT`,
    does: 'the operator writes to a merchant, or to all of them',
    run(backend, shopName, kind, title, ...words) {
      const known = noticeKinds.find(name => name === kind) ?? refuse(`A notice is one of ${noticeKinds.join(', ')}.`)
      const text = words.join(' ') || refuse('A notice has a title and a text.')
      const { store } = backend
      const shop = shopName === 'all' ? undefined : shopNamed(backend, shopName)
      const shopIds = shop ? [shop.id] : [...new Set(store.all(merchants).map(({ shopId }) => shopId))]
      const notice = { kind: known, title: title!, text }
      const letter = `${shop ? `${shop.id} ${shop.name}` : `all merchants (${shopIds.length})`}. Title: ${title}. Text: ${text}`
      const isSent = store.has(operatorNotices, [{ ...notice, shopId: shopIds }, gte(operatorNotices.at, startOf(dayOf()))])
      // Unless it stands in quotes, the terminal itself takes what follows a "&", and hundreds read half a sentence.
      if (isSent || !shop) mustConfirm(`${isSent ? 'The same was written today already' : 'This would go out'}, to ${letter}`)
      for (const shopId of shopIds) store.add(operatorNotices, { shopId, ...notice })
      return `The operator wrote to ${letter}`
    },
  },
} satisfies Commands
