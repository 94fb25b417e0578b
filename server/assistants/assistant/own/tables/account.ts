/** What the town knows of them: their name, their number, since when, and how far they have come. */
import { maskPhone } from '../../../../../src/shared/format'
import { dayOf } from '../../../../core/town-time'
import type { Member } from '../../../../identity/accounts/tables'
import { growthOf, levels } from '../../../../loyalty/resident-center/growth'
import { lengthOf } from '../../../records/spans'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

/**
 * A table of one row, the member, so the common answering of tables serves here too.
 */
export const account = ({ member }: Own) => ownTable<Member>('account', {
  called: '账号', unit: '个', isThing: true, said: /账号/, rows: () => [member], call: ({ nickname }) => `你的昵称是${nickname}`,
  // ownTable also gives this text to questions of "when", so the day of signing up has to stay in
  // it. The phone number is told masked.
  whole: ({ id, phone, createdAt }) => [
    phone ? `绑定的手机号是${maskPhone(phone)}` : '还没有绑定手机号', `ID是${id}`, `${dateText(createdAt)}注册的，今天是第${lengthOf({ from: dayOf(createdAt), to: dayOf() })}天`,
  ].join('，'),
})

export function points({ store, member }: Own) {
  const { points: own, current, next } = growthOf(store, member.id).level
  // Missing at the highest level, where there is no next one.
  const goal = levels.find(({ name }) => name === next?.name)
  return ownTable<number>('points', {
    called: '积分', unit: '分', isThing: true, said: /积分/, rows: () => [own], call: () => `你有${own}积分`,
    // A level that starts at 500 is 80 away for somebody with 420.
    whole: () => `现在是${current.name}，${goal ? `还差${goal.from - own}分升为${goal.name}` : '已经是最高一级'}。积分只算等级，不能换东西；消费1元得1分，写评价和发帖也加分`,
  })
}
