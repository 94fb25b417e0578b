/** What the operator had decided since a backup, as the restored town doesn't know it: each by the command that decides it again. */
import { NOBODY } from '../identity/accounts/deleted'

const logins = (town: string) => ['merchants', 'partners', 'employees'].map(table => `select '${table}' as kind, id, name, phone from ${town}.${table}`).join(' union all ')
const isDeleted = (member: string) => `${member}.nickname = '${NOBODY}' and ${member}.phone is null and ${member}.openid is null`

/** What was deleted for good, but for what went with its post or with its writer's account. */
const deleted = (kind: string, table: string, words: string, more = '') => `
  select null as at, substr(${words}, 1, 20) as who, 'community-delete ${kind} ' || known.id as command
  from kept.${table} as known left join main.${table} as was on was.id = known.id left join main.members as writer on writer.id = known.memberId
  where was.id is null and not coalesce(${isDeleted('writer')}, 0) ${more}`

const rejected = (kind: string, table: string, words: string, reason = 'rejectReason', isRejected = (row: string) => `${row}.status = 3`) => `
  select null as at, substr(${words}, 1, 20) as who, 'community-reject ${kind} ' || was.id as command, was.${reason} as reason
  from main.${table} as was join kept.${table} as known on known.id = was.id where ${isRejected('was')} and not (${isRejected('known')})`

/** `main` is the former town, `kept` the restored one. What was applied for since the backup is unknown there. */
export const decisions = [`
  select was.decidedAt as at, was.name as who, iif(was.standing = 'approved', 'approve ', 'refuse ') || was.shopId as command, iif(was.standing = 'rejected', was.reason, null) as reason
  from main.entryApplications as was join kept.entryApplications as known on known.id = was.id where known.standing = 'pending' and was.standing <> 'pending'`, `
  select iif(known.standing = 'pending', was.decidedAt, null) as at, was.storeName as who, iif(was.standing = 'approved', 'approve ' || was.shopId || ' ' || was.subMerchantId, 'refuse ' || was.shopId) as command, iif(was.standing = 'rejected', was.reason, null) as reason
  from main.paymentApplications as was join kept.paymentApplications as known on known.id = was.id
  where was.standing <> 'pending' and (known.standing = 'pending' or was.subMerchantId <> known.subMerchantId)`, `
  select was.decidedAt as at, was.name as who, iif(was.standing = 'approved', 'approve-partner ', 'refuse-partner ') || was.phone as command, iif(was.standing = 'rejected', was.reason, city) as reason
  from main.partnerApplications as was join kept.partnerApplications as known on known.id = was.id left join main.partners on partners.id = was.partnerId
  where known.standing = 'pending' and was.standing <> 'pending'`, `
  select null as at, was.name as who, iif(was.active, 'reopen-partner ', 'quit-partner ') || known.phone as command
  from main.partners as was join kept.partners as known on known.id = was.id where was.active <> known.active`, `
  select null as at, was.name as who, iif(was.closed, 'close ', 'reopen ') || was.id as command
  from main.shops as was left join kept.shops as known on known.id = was.id where was.closed <> coalesce(known.closed, 0)`, `
  select null as at, known.nickname as who, iif(${isDeleted('was')}, 'delete-account ' || was.id, 'new-phone ' || was.id || ' ' || was.phone) as command
  from main.members as was join kept.members as known on known.id = was.id
  where known.joinedId is null and (${isDeleted('was')} and not (${isDeleted('known')}) or was.phone <> known.phone)`, `
  select null as at, was.name as who, 'new-phone ' || known.phone || ' ' || was.phone as command
  from (${logins('main')}) as was join (${logins('kept')}) as known on known.kind = was.kind and known.id = was.id
  where was.phone <> known.phone and known.phone not in (select phone from kept.members where phone is not null)`, `
  select was.at, nickname as who, 'freeze ' || memberId as command, reason from main.freezes as was join main.members on members.id = memberId
  where liftedAt is null and was.id not in (select id from kept.freezes)`, `
  select was.liftedAt as at, nickname as who, 'appeal ' || was.memberId || ' approve' as command
  from main.freezes as was join kept.freezes as known on known.id = was.id join main.members on members.id = was.memberId where was.liftedAt is not null and known.liftedAt is null`,
deleted('post', 'posts', 'coalesce(nullif(known.title, \'\'), known.content)'), deleted('service', 'services', 'known.title'),
deleted('comment', 'comments', 'known.content', 'and known.postId in (select id from main.posts)'), deleted('review', 'reviews', 'known.content'),
rejected('post', 'posts', 'coalesce(nullif(was.title, \'\'), was.content)'), rejected('service', 'services', 'was.title'), rejected('comment', 'comments', 'was.content'),
rejected('review', 'reviews', 'was.content', 'rejected', row => `${row}.rejected is not null`)]
