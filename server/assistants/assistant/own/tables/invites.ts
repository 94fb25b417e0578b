/** Whom they brought to the town, by which code, and who brought them. */
import { type Member, members } from '../../../../identity/accounts/tables'
import { inviteCodeOf } from '../../../../loyalty/invites/codes'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

const joinedAt = ({ invitedAt, createdAt }: Member) => invitedAt ?? createdAt

/** "我拉了几个人进来，这个月有新的没" */
export function invited({ store, member }: Own) {
  return ownTable<Member>('invited', {
    called: '你推荐来的人', unit: '位个人', said: /(?:邀请|推荐|介绍|推广|拉|带|喊)(?!人|码|我)[了过来的进人]*|下级|朋友|新[增的]?|进来|来[的了]?/,
    rows: () => store.all(members, { inviterId: member.id }, { order: '-invitedAt' }), at: joinedAt, call: ({ nickname }) => nickname, who: ({ id }) => id, nameOf: ({ nickname }) => nickname,
  })
}

/** "我的推广码是多少", "谁推荐我来的" */
export function invitation({ store, member }: Own) {
  const inviter = store.find(members, member.inviterId)
  return ownTable<Member>('invitation', {
    called: '推广码', unit: '个', isThing: true, said: /推[广荐]码|邀请码|我的|[推荐邀请介绍拉带]+我来?的?|发(?=我|给我)/, rows: () => [member], call: () => '',
    facts: [
      { said: /(?:推[广荐]|邀请)码/, of: () => `你的推广码是${inviteCodeOf(member)}` },
      { said: /谁[^，]{0,4}(?:推荐|邀请|介绍|拉|带)[^，]*我|(?:推荐|邀请|介绍)人/, of: () => inviter ? `是${inviter.nickname}推荐你来的，${dateText(joinedAt(member))}` : '没有推荐人，你是自己来的' },
    ],
  })
}
