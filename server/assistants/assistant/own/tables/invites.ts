/** Whom they brought to the town, by which code, and who brought them. */
import { type Member, members } from '../../../../identity/accounts/tables'
import { inviteCodeOf } from '../../../../loyalty/invites/codes'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

const joinedAt = ({ invitedAt, createdAt }: Member) => invitedAt ?? createdAt
const invitedBy = ({ store, member }: Own) => store.all(members, { inviterId: member.id }, { order: '-invitedAt' })
const FEW = 12

export const invited = (asker: Own) => ownTable<Member>('invited', {
  called: '你推荐来的人', unit: '位个人', said: /人/, rows: () => invitedBy(asker), at: joinedAt, call: ({ nickname }) => nickname, who: ({ id }) => id, nameOf: ({ nickname }) => nickname,
})

/** "我的推广码是多少", "谁推荐我来的", "我拉了几个人进来，这个月有新的没" */
export function invitation(asker: Own) {
  const { store, member } = asker
  const inviter = store.find(members, member.inviterId)
  const own = invitedBy(asker)
  const latest = own.slice(0, FEW).map(one => `${one.nickname}（${dateText(joinedAt(one))}）`)
  return ownTable<Member>('invitation', {
    called: '推广码', unit: '个', isThing: true, said: /推广码/, rows: () => [member], call: () => `你的推广码是${inviteCodeOf(member)}`,
    whole: () => `${own.length ? `推荐来的有${own.length}位，是${latest.join('、')}` : '还没有推荐过人'}；${inviter ? `是${inviter.nickname}推荐你来的` : '你是自己来的，没有推荐人'}`,
  })
}
