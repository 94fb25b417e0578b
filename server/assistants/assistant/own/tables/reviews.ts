/** What they wrote of shops. */
import { type Review, reviews as records } from '../../../../messaging/reviews/tables'
import { dateText, type Own } from '../shops'
import { ofShops, ownTable } from '../table'

export function reviews(asker: Own) {
  const all = asker.store.all(records, { memberId: asker.member.id }, { order: '-createdAt' })
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  return ownTable<Review>('reviews', {
    ...own, called: '评价', unit: '条个次', said: /评价|点评|店家|老板|评[了过分]|[写打给夸骂][了过的]?/,
    at: ({ createdAt }) => createdAt, text: ({ content }) => content, call: review => `${own.nameOf(review)}${review.score}分`,
    traits: [{ said: /(?<=有人)回|回复?过|(?<=没[有]?)回|回了(?=几|多少|的|话)话?/, called: '店家回过', not: '店家没回', is: ({ replies }) => replies.length > 0 }],
    values: [{ said: /打?[几多少]分|几颗?星|[分星]/, called: '打了', unit: '分星', most: '分最高', least: '分最低', isEach: true, of: ({ score }) => score }],
    whole: ({ createdAt, content, published, rejected, replies }) => [
      `${dateText(createdAt)}写的${content && `“${content}”`}`, replies.length ? `店家回了“${replies.at(-1)!}”` : '店家还没回',
      rejected !== undefined ? '没有通过审核，只有你自己看得到' : published ? '' : '还在审核，通过了别人才看得到',
    ].filter(Boolean).join('，'),
  })
}
