import type { ShopId } from '../../../src/types/numbers'
import { subMerchantOf } from '../../billing/wechat-pay'
import { looksLike, shopsCalled } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { type Commands, listed, mustConfirm, reasonIn, shopNamed, shopNumberIn } from '../../core/commands'
import type { Store } from '../../core/store'
import { withSisters } from '../../identity/accounts/owners'
import { employees, members, merchants, partners } from '../../identity/accounts/tables'
import { pathOf } from '../../tools/geography/regions'
import { approve, decidedFor, lastFor, reject, waitingFor, WHERE_TO_APPLY } from './decide'
import { documentAddress } from './documents'
import { type DocumentType, type EntryApplication, entryApplications, paymentApplications, signatures } from './tables'

const WECHAT_PAY_DIGITS = 10

const photographed: Record<DocumentType, string> = {
  idcard_front: '身份证正面', idcard_back: '身份证背面', business_license: '营业执照', bank_card: '银行卡', store_entrance: '门头', indoor_pic: '店内',
  contact_id_doc_front: '经办人证件正面', contact_id_doc_back: '经办人证件反面',
}

export default {
  applications: {
    usage: '[店铺]',
    does: '等待审批的商户；写上店铺，就显示它填写的资料和证件照片，审批以后也能看',
    run(backend, name) {
      if (name) return whole(backend, shopIdOf(backend, name))
      const { store } = backend
      const waiting = [...store.all(entryApplications, { standing: 'pending' }), ...store.all(paymentApplications, { standing: 'pending' })]
      const lines = [...new Set(waiting.map(({ shopId }) => shopId))].map(shopId => {
        const { entry, payment } = waitingFor(backend, shopId)
        const name = entry?.name ?? payment?.storeName ?? ''
        const alsoNew = store.all(entryApplications, { standing: 'pending' }).filter(other => looksLike(other.name) === looksLike(name)).map(other => ({ ...other, id: other.shopId }))
        const alike = [...shopsCalled(store, name), ...alsoNew].filter(({ id }) => id !== shopId).map(withAddress)
        const wanted = [entry && `申请开店，登录名 ${entry.username}`, payment && '申请收款'].filter(Boolean).join('，')
        return `${shopId} ${name}：${wanted}${alike.length ? `。同名的还有 ${alike.join('、')}，${entry ? '是同一位店主吗？' : '别弄混了'}` : ''}`
      })
      return listed(lines, '没有等待审批的商户。', `看资料和照片：npm run town -- applications 店铺编号
通过：npm run town -- approve 店铺编号
拒绝：npm run town -- refuse 店铺编号 原因`)
    },
  },
  approve: {
    usage: '店铺 [商户号]',
    does: '通过申请：新店开张；写上它在微信支付的商户号，就能收款。换商户号也用它',
    run(backend, name, number) {
      const { store } = backend
      const shopId = shopIdOf(backend, name)
      const before = subMerchantOf(store, shopId)
      const { entry, payment } = waitingFor(backend, shopId)
      const account = approve(backend, shopId, number)
      const called = `${shopId} ${store.find(shops, shopId)?.name}`
      const others = number ? otherShopsUnder(store, number, shopId) : []
      const sisters = withSisters(store, shopId)
      const namesakes = entry ? shopsCalled(store, entry.name).filter(({ id, closed }) => !closed && !sisters.includes(id))
        .map(shop => `${withAddress(shop)}，店主的电话 ${store.first(merchants, { shopId: shop.id })?.phone}`) : []
      const doubts = [
        namesakes.length && `已经有同名的店：${namesakes.join('、')}。怕有人冒名，就先打电话问那位店主。`,
        number && number.length !== WECHAT_PAY_DIGITS && `${number} 有${number.length}位，微信支付的商户号是${WECHAT_PAY_DIGITS}位。`,
        store.find(shops, shopId)?.closed && `${called} 已经关店。`,
        others.length && `${number} 是 ${others.join('、')} 的商户号：付给 ${called} 的钱会进那家店。`,
        before && number && number !== before && `付给 ${called} 的钱现在进 ${before}，以后会进 ${number}。`,
      ].filter(Boolean)
      if (doubts.length) mustConfirm(doubts.join('\n'))
      const told = [account ? `${called} 开张了。通过错了就关掉它：npm run town -- close ${shopId}` : `已通过 ${called} 的收款。`]
      if (account?.password) told.push(`请告诉商户：登录名 ${account.username}，初始密码 ${account.password}。密码只显示这一次，没记下来就换一个：npm run town -- new-password merchant ${shopId}`)
      else if (account) told.push(`商户用登录名 ${account.username} 和申请时自己设的密码登录。`)
      const doubt = entry && doubtOfPassword(store, entry)
      if (doubt) told.push(`${doubt}换一个密码，只告诉店主：npm run town -- new-password merchant ${shopId}`)
      if (payment && ![payment.legalName, payment.companyName].includes(payment.accountHolder)) {
        told.push(`您转给它的钱会进 ${payment.accountHolder} 的账户，这既不是店主，也不是公司。请打 ${payment.contactPhone} 问清楚。`)
      }
      const paidUnder = subMerchantOf(store, shopId)
      if (paidUnder !== before) told.push(`顾客付的钱进商户号 ${paidUnder}${before ? `，不再进 ${before}` : ''}。请和微信的通知核对。`)
      if (waitingFor(backend, shopId).payment) told.push(`还不能收款。拿到它在微信支付的商户号以后：npm run town -- approve ${shopId} 商户号`)
      else if (number && !paidUnder) told.push(`商户号 ${number} 没有记下：它还没有申请收款。${WHERE_TO_APPLY}申请以后，再执行一次这条命令。`)
      return told.join('\n')
    },
  },
  refuse: {
    usage: '店铺 原因…',
    does: '拒绝申请；申请人看得到原因，可以重新申请',
    run(backend, name, ...words) {
      const shopId = shopIdOf(backend, name)
      const { entry, payment } = waitingFor(backend, shopId)
      reject(backend, shopId, reasonIn(words))
      const isUnheard = entry && !entry.memberId && !entry.passwordHash
      const told = isUnheard ? `他在App里看不到，请打电话告诉他原因：${[entry.contactName, entry.contactPhone].filter(Boolean).join('，')}。` : '他在App里看得到原因。'
      return `已拒绝 ${shopId} ${entry?.name ?? payment?.storeName} 的申请。${told}他可以重新申请；拒绝错了，也请他再申请一次。`
    },
  },
} satisfies Commands

const withAddress = ({ id, address }: { id: ShopId; address?: string | null }) => `${id}（${address}）`

/** Somebody may have typed the shop's password in its merchant's place; nobody has where the merchant applied by their own number. */
function doubtOfPassword(store: Store, { passwordHash, employeeId, partnerId, memberId, contactPhone }: EntryApplication): string | undefined {
  const employee = store.find(employees, employeeId)
  const scout = employee ?? store.find(partners, partnerId)
  if (!passwordHash || store.find(members, memberId)?.phone === contactPhone && scout?.phone !== contactPhone) return undefined
  if (scout) return `密码是${employee ? '合伙人的员工' : '合伙人'}${scout.name}（${scout.phone}）填的。请打 ${contactPhone} 找店主，给他`
  return `申请的人没有验证过手机号。请打 ${contactPhone}，问店主是不是自己申请的。不是的话，`
}

function otherShopsUnder(store: Store, number: string, shopId: ShopId): string[] {
  const ids = new Set(store.all(paymentApplications, { subMerchantId: number, standing: 'approved' }).map(paid => paid.shopId))
  return [...ids].filter(id => id !== shopId && subMerchantOf(store, id) === number).map(id => `${id} ${store.find(shops, id)?.name}`)
}

/** Everything that the operator has to look at, with addresses of the photos that last for a day. */
function whole(backend: Backend, shopId: ShopId): string {
  const waiting = waitingFor(backend, shopId)
  const { entry, payment } = waiting.entry || waiting.payment ? waiting : lastFor(backend, shopId)
  if (!entry && !payment) refuse(`店铺 ${shopId} 没有申请过什么。`)
  // As their licence has it, whom the contract is with.
  const party = backend.store.first(signatures, { shopId }, '-id')
  const merchant = backend.store.first(merchants, { shopId })
  const open = (locked = '') => backend.locker.open(locked)
  const facts = {
    店铺: entry && [entry.name, entry.address, entry.contactName, entry.contactPhone],
    现在的联系人: merchant && merchant.phone !== entry?.contactPhone ? [merchant.name, merchant.phone] : undefined,
    经营者: [entry?.legalName || payment?.legalName, open(entry?.legalId || payment?.legalId)],
    收款联系人: payment && [payment.contactName, payment.contactPhone, payment.contactEmail],
    公司: [payment?.companyName || entry?.companyName || party?.partyName, payment?.licenceNumber || entry?.licenceNumber || party?.partyCode],
    经办人: payment?.agent && [payment.contactName, open(payment.agent.number), payment.agent.from, payment.agent.until],
    收款账户: payment && [payment.accountHolder, open(payment.bankAccount), payment.bankName, payment.bankBranch, pathOf(payment.bankRegion).full_name],
    证件: waiting.payment?.legalId === '' ? [`满30天，已经删除。还需要的话，请商户重新提交：npm run town -- refuse ${shopId} 请重新提交证件`] : undefined,
    审批: entry === waiting.entry && payment === waiting.payment ? undefined : [decidedFor(backend, shopId)],
  }
  const documents = { ...entry?.documents, ...payment?.documents }
  const photos = (Object.keys(photographed) as DocumentType[]).flatMap(type => documents[type] ? `${photographed[type]}：${documentAddress(backend, documents[type])}` : [])
  const told = Object.entries(facts).flatMap(([fact, words]) => words?.some(Boolean) ? `${fact}：${words.filter(Boolean).join('，')}` : [])
  const next = [
    photos.length && '照片的地址一天内有效，前面加上城市的网址打开。',
    (waiting.entry || waiting.payment) && `通过：npm run town -- approve ${shopId}${waiting.entry ? '' : ' 商户号'}\n拒绝：npm run town -- refuse ${shopId} 原因`,
  ].filter(Boolean)
  return listed([...told, ...photos], '', next.join('\n'))
}

/** By its number or by its merchant's login, also while that waits. */
function shopIdOf(backend: Backend, name = ''): ShopId {
  if (!name) refuse('哪家店？请写店铺编号或商户的登录名。等待审批的：npm run town -- applications')
  const waiting = backend.store.all(entryApplications, { standing: 'pending' })
  return shopNumberIn(name) ?? waiting.find(({ username }) => username === name)?.shopId ?? shopNamed(backend, name, waiting.map(entry => ({ ...entry, id: entry.shopId }))).id
}
