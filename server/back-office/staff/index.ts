/** People who work for a shop: the merchant keeps them, and each has a desk of their own. */
import { offerTechnician } from '../../catalog/shops/changes'
import { area, del, get, put, secret } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import { type Staff, staff } from '../../identity/accounts/tables'
import { codePicture, staffLink } from '../../loyalty/invites/codes'
import { drawQrCode } from '../../tools/pictures/qr-code'
import { addStaff } from './adding'
import { listWaitingOrders, showDesk } from './desk'
import { countShop, figuresOf } from './figures'
import { ownStaff, staffRecord } from './record'

declare module '../../core/calls' { interface Areas { staff: typeof staffAnswers } }
export const staffAnswers = area({
  staffOverview: get((call: MerchantCall) => countShop(call.store, call.ownShop.id)),
  staffList: get(listStaff),
  staffCreate: secret(addStaff),
  staffToggle: put('/:id/toggle', switchStaff),
  staffRemove: del('/:id/remove', removeStaff),
  staffStats: get('/:id/stats', (call: MerchantCall) => {
    const person = ownStaff(call)
    return { staff: staffRecord(call, person), ...figuresOf(call.store, person) }
  }),
  staffPoster: get('/:id/poster', (call: MerchantCall) => ({ staff: staffRecord(call, ownStaff(call)) })),
  staffPromoQrcode: get('/:id', showCode),
  staffDashboard: get(showDesk),
  staffPendingOrders: get(listWaitingOrders),
}, { 'GET /v1/create-qr-code/': drawCode })

function listStaff(call: MerchantCall<Paging>) {
  return call.pageOf(staff, { shopId: call.ownShop.id, removedAt: null }, '-id', person => {
    const { scan_count, total_referrals } = figuresOf(call.store, person)
    return { ...staffRecord(call, person), scan_count, total_referrals }
  })
}

function switchStaff(call: MerchantCall<{ status: Switch }>) {
  changeStaff(call, ownStaff(call), { active: call.flag('status') ?? refuse('缺少状态') })
}

function removeStaff(call: MerchantCall) {
  changeStaff(call, ownStaff(call), { active: false, removedAt: new Date().toISOString() })
}

function changeStaff({ store }: MerchantCall, person: Staff, change: Partial<Pick<Staff, 'active' | 'removedAt'>>) {
  store.change(staff, person.id, change)
  offerTechnician(store, { ...person, ...change })
}

/** Anybody may see the code: it hangs on posters. */
function showCode(call: Call) {
  const { staffCode } = call.store.first(staff, { id: call.pathId(), active: true }) ?? refuse('推广码无效')
  return { qrcode_url: codePicture(staffLink(call, staffCode)) }
}

function drawCode({ context, fields }: Call) {
  const code = drawQrCode(String(fields.data ?? ''))
  return code ? context.body(code, 200, { 'Content-Type': 'image/svg+xml' }) : context.notFound() as Response
}
