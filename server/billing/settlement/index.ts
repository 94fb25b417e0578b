/** The accounts into which a shop's takings are paid out; one of them is the usual one. */
import type { Id } from '../../../src/types/id'
import { area, get, post } from '../../core/area'
import { type MerchantCall, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { tellAccount, usualAccount } from './account'
import { type SettlementAccount, settlementAccounts } from './tables'

declare module '../../core/calls' { interface Areas { settlement: typeof settlementAnswers } }
export const settlementAnswers = area({
  settlementAccountList: get(listAccounts),
  // One address: with an account's fields it adds one, with an id alone it deletes.
  settlementAccountCreate: post((call: MerchantCall<NewAccount & { id?: Id }>) => call.field('account_type', 'account_name', 'account_number') ? addAccount(call) : deleteAccount(call)),
  settlementAccountDelete: [],
  settlementAccountSetDefault: post(setDefault),
})

const kinds = {
  wechat: { name: '微信', icon: '💚' },
  alipay: { name: '支付宝', icon: '💙' },
  bank: { name: '银行卡', icon: '🏦' },
}

const tell = ({ backend: { locker }, store }: MerchantCall, title: string, { shopId, kind, holder, number, bank }: SettlementAccount) =>
  tellAccount(store, shopId, title, [bank || kinds[kind].name, holder, locker.open(number)])

/** The usual account changes also when the former one is deleted. */
function tellUsual(call: MerchantCall, change: () => void) {
  const { store, ownShop } = call
  const before = usualAccount(store, ownShop.id)
  change()
  const usual = usualAccount(store, ownShop.id)
  if (usual && usual.id !== before?.id) tell(call, '默认收款账户已更换', usual)
}

const ownAccount = ({ store, ownShop }: MerchantCall, id: number | undefined) =>
  store.first(settlementAccounts, { id, shopId: ownShop.id }) ?? refuse('账户不存在')

function listAccounts({ backend, store, ownShop }: MerchantCall) {
  const list = store.all(settlementAccounts, { shopId: ownShop.id }, { order: ['-isDefault', 'id'] })
  return {
    list: list.map(({ id, kind, holder, number, bank, branch, isDefault }) => ({
      id, account_type: kind, account_type_name: kinds[kind].name, account_icon: kinds[kind].icon,
      account_name: holder, account_number: backend.locker.open(number), bank_name: bank, branch_name: branch, is_default: isDefault,
    })),
  }
}

interface NewAccount {
  account_type?: string
  account_name?: string
  account_number?: string
  bank_name?: string
  branch_name?: string
}

function addAccount(call: MerchantCall<NewAccount>) {
  const { backend, store, ownShop } = call
  const kind = call.text('account_type')
  if (!isChoice(kinds, kind)) refuse('请选择账户类型')
  const holder = call.text('account_name') || refuse('请输入账户名称')
  const number = call.text('account_number') || refuse('请输入账号')
  const bank = kind === 'bank' ? call.text('bank_name') || refuse('请输入银行名称') : ''
  const account = store.add(settlementAccounts, {
    shopId: ownShop.id, kind, holder, number: backend.locker.lock(number), bank, branch: kind === 'bank' ? call.text('branch_name') : '',
    isDefault: !store.has(settlementAccounts, { shopId: ownShop.id }),
  })
  tell(call, '添加了收款账户', account)
  return { id: account.id }
}

function deleteAccount(call: MerchantCall<{ id?: Id }>) {
  const { id } = ownAccount(call, call.number('id'))
  tellUsual(call, () => void call.store.remove(settlementAccounts, id))
}

function setDefault(call: MerchantCall<{ id?: Id }>) {
  const { id, shopId } = ownAccount(call, call.number('id'))
  tellUsual(call, () => {
    call.store.change(settlementAccounts, { shopId, isDefault: true }, { isDefault: false })
    call.store.change(settlementAccounts, id, { isDefault: true })
  })
}
