/** People and shops that leave the town. */
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { closeShop } from '../../catalog/shops/changes'
import { refuse } from '../../core/call'
import { type Commands, memberNamed, mustConfirm, shopNamed } from '../../core/commands'
import { isDeleted } from '../../identity/accounts/deleted'
import { employees, merchants, partners, staff } from '../../identity/accounts/tables'
import { endCampaigns } from '../../promotion/redpackets/campaigns'
import { copyOfAccount } from './copy-account'
import { deleteAccount } from './delete-account'
import { heldOf } from './held'

export default {
  close: {
    usage: '店铺',
    does: '一家店不做了：谁也找不到它，不能再预约、付款和充值；顾客手里的订单、券和会员卡还用得掉',
    run(backend, shopName) {
      const { store } = backend
      const { id, name, closed } = shopNamed(backend, shopName)
      if (closed) refuse(`${id} ${name} 早就关了。重新开张：npm run town -- reopen ${id}`)
      const held = heldOf(store, { shopId: id })
      mustConfirm(`关掉 ${id} ${name} 以后，谁也找不到它。${held.length ? `顾客在那里还有${held.join('、')}，请商户先处理好。` : '顾客在那里没有未完成的事。'}`)
      closeShop(store, id, true)
      const ended = endCampaigns(store, id)
      return `${id} ${name} 关了，谁也找不到它。${ended ? '它正在发的红包也结束了，没领完的钱退回了它的红包钱包。' : ''}关错了：npm run town -- reopen ${id}
欠它的钱要付清。零钱和平台券的：npm run town -- owed
红包钱包里的：npm run town -- pay-redpackets ${id}`
    },
  },
  reopen: {
    usage: '店铺',
    does: '关掉的店重新开张，原来的东西都在',
    run(backend, shopName) {
      const { id, name, closed } = shopNamed(backend, shopName)
      if (!closed) refuse(`${id} ${name} 没有关，正常营业。`)
      closeShop(backend.store, id, false)
      return `${id} ${name} 重新开张了，大家又找得到它。`
    },
  },
  'copy-account': {
    usage: '居民',
    does: '城市里关于一位居民的全部信息，做成一个网页给他：npm run -s town -- copy-account 手机号 > 副本.html',
    wait: (backend, whose) => copyOfAccount(backend, memberNamed(backend, whose)),
  },
  'delete-account': {
    usage: '居民',
    does: '注销居民的账号：昵称、手机号、位置、聊天、帖子和照片都删除；商户记账要用的留下，不再写是谁',
    run(backend, whose) {
      const { store } = backend
      const member = memberNamed(backend, whose)
      const { id, nickname, phone } = member
      if (isDeleted(member)) refuse(`账号 ${id} 早就注销了。`)
      const money = balanceOf(store, walletOf('member', id))
      const held = [money && `¥${yuanWords(money)}零钱`, ...heldOf(store, { memberId: id })].filter(Boolean)
      const works = Object.entries({ 商户: merchants, 店员: staff, 合伙人: partners, 合伙人的员工: employees })
        .filter(([, table]) => store.has(table as typeof merchants, { memberId: id })).map(([kind]) => kind)
      mustConfirm([
        `${nickname}（${id}${phone ? `，${phone}` : ''}）的账号注销以后，不能恢复。`,
        held.length ? `他会失去${held.join('、')}。请他先用完，或者和商家结清。` : '他没有零钱、没用的券、会员卡和未完成的订单。',
        works.length ? `他作为${works.join('、')}的登录和合同不受影响。` : '',
      ].join(''))
      deleteAccount(backend, member)
      return `账号 ${id} 已注销。以前的备份里还有他的信息：有了新备份，就删掉旧的。`
    },
  },
} satisfies Commands
