import { shops } from '../../catalog/shops/tables'
import type { Backend } from '../../core/call'
import { refuse } from '../../core/call'
import { type Commands, listed } from '../../core/commands'
import type { Store } from '../../core/store'
import { customerOf, publish, waiting } from './publishing'
import type { Review } from './tables'

/** Customers whom somebody made up have all been at the same shop. */
function whoWrote(store: Store, review: Review): string {
  const been = customerOf(store, review)
  if (!been.length) return '没有买过东西的人'
  return `${been.length > 3 ? `${been.length}家店` : store.each(shops, been).map(({ name }) => name).join('、')}的顾客`
}

const listWaiting = ({ store }: Backend) => listed(waiting(store).map(review => {
  const { id, shopId, score, content } = review
  return `${id} ${store.find(shops, shopId)?.name}，${score}星，${whoWrote(store, review)}写的：${content}`
}), '没有等待公开的评价。', `公开：npm run town -- publish-reviews 编号 编号
收回：npm run town -- community-reject review 编号 原因
新顾客写的，每家店每周自动公开三条，您也可以提前公开。一连串差评都来自另一家店的顾客，多半是有人捣乱，请收回。`)

export default {
  'publish-reviews': {
    usage: '[编号…]',
    does: '等待公开的评价，请每天看一次；写上编号，就公开这几条',
    run(backend, ...numbers) {
      if (!numbers.length) return listWaiting(backend)
      const known = new Map(waiting(backend.store).map(({ id, content }) => [String(id), content]))
      for (const number of numbers) if (!known.has(number!)) refuse(`没有等待公开的评价“${number}”，其他几条也没有公开。列出来：npm run town -- publish-reviews`)
      publish(backend.store, ({ id }) => numbers.includes(String(id)))
      return listed(numbers.map(number => `已公开 ${number}：${known.get(number!)}`), '', '弄错了：npm run town -- community-reject review 编号 原因')
    },
  },
} satisfies Commands
