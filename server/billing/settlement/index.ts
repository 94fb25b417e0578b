/** The accounts into which a shop's takings are paid out; one of them is the usual one. */
import type { Id } from '../../../src/types/id'
import { area, get, post } from '../../core/area'
import { type MerchantCall, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { settlementAccounts } from './tables'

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
  const { id } = store.add(settlementAccounts, {
    shopId: ownShop.id, kind, holder, number: backend.locker.lock(number), bank, branch: kind === 'bank' ? call.text('branch_name') : '',
    isDefault: !store.has(settlementAccounts, { shopId: ownShop.id }),
  })
  return { id }
}

function deleteAccount(call: MerchantCall<{ id?: Id }>) {
  call.store.remove(settlementAccounts, ownAccount(call, call.number('id')).id)
}

function setDefault(call: MerchantCall<{ id?: Id }>) {
  const { id, shopId } = ownAccount(call, call.number('id'))
  call.store.change(settlementAccounts, { shopId, isDefault: true }, { isDefault: false })
  call.store.change(settlementAccounts, id, { isDefault: true })
}
