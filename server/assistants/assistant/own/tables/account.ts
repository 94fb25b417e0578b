/** What the town knows of them: their name, their number, since when, and how far they have come. */
import { maskPhone } from '../../../../../src/shared/format'
import { dayOf } from '../../../../core/town-time'
import type { Member } from '../../../../identity/accounts/tables'
import { growthOf, levels } from '../../../../loyalty/resident-center/growth'
import { lengthOf } from '../../../records/spans'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

export function account({ member }: Own) {
  return ownTable<Member>('account', {
    called: '账号', unit: '个', isThing: true, said: /账号|绑定?的?|我|ID/i, rows: () => [member], call: () => '你',
    facts: [
      { said: /(?:绑定?[^，]{0,4}|我的)(?:手机|电话|号)号?码?|绑[^，]*手机/, of: ({ phone }) => phone ? `绑定的手机号是${maskPhone(phone)}` : '还没有绑定手机号' },
      { said: /(?:会员|用户)?(?:ID|编号)|会员号/i, of: ({ id }) => `的ID是${id}` },
      { said: /昵称|网名|(?:我的|用户)名[字称]?|我叫什么/, of: ({ nickname }) => `的昵称是${nickname}` },
      { said: /注册|[用来]了?(?:多久|多少天|几天)|第几天/, of: ({ createdAt }) => `${dateText(createdAt)}注册的，今天是第${lengthOf({ from: dayOf(createdAt), to: dayOf() })}天` },
    ],
  })
}

/** "我有多少积分", "还差多少升级" */
export function points({ store, member }: Own, question: string) {
  const { points: own, current, next } = growthOf(store, member.id).level
  const goal = levels.find(({ name }) => question.includes(name) && name !== current.name) ?? levels.find(({ name }) => name === next?.name)
  const missing = (goal?.from ?? 0) - own
  return ownTable<number>('points', {
    called: '积分', unit: '分', isThing: true, said: new RegExp(`积分|等级|级别|距离|${levels.map(({ name }) => name).join('|')}`), rows: () => [own], call: () => '',
    facts: [
      { said: /够?[能可以]*升级?|还?差|还[要得需]|下一级|够|怎么[^，]*[来算得攒]的?|干[嘛什]|有什么用/, of: () => !goal || missing <= 0 ? '已经够了' : `还差${missing}分才升为${goal.name}，消费1元得1分，写评价和发帖也加分` },
      { said: /等级|级别|[什几哪]么?一?级/, of: () => `现在是${current.name}` },
      { said: /多少|几分|[上过到够]了?(?=[\d一二两三四五六七八九十百千])/, of: () => `你有${own}积分` },
    ],
  })
}
