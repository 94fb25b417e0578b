import { refuse } from '../../core/call'
import { type Commands, shopNamed } from '../../core/commands'
import { merchants } from '../../identity/accounts/tables'
import { noticeKinds, operatorNotices } from './tables'

export default {
  tell: {
    usage: `SHOP|all ${noticeKinds.join('|')} TITLE TEXT`,
    does: 'the operator writes to a merchant, or to all of them',
    run(backend, shopName, kind, title, ...words) {
      const known = noticeKinds.find(name => name === kind) ?? refuse(`A notice is one of ${noticeKinds.join(', ')}.`)
      const text = words.join(' ') || refuse('A notice has a title and a text.')
      const shopIds = shopName === 'all' ? [...new Set(backend.store.all(merchants).map(({ shopId }) => shopId))] : [shopNamed(backend, shopName).id]
      for (const shopId of shopIds) backend.store.add(operatorNotices, { shopId, kind: known, title: title!, text })
      return `The operator wrote to ${shopIds.length} merchant${shopIds.length === 1 ? '' : 's'}.`
    },
  },
} satisfies Commands
