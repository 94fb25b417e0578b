/** The lists of won shops, one of them, and what may be corrected in it. */
import { like, or, sql } from 'drizzle-orm'
import { businessTypeName } from '../../../src/shared/business-type'
import type { Id } from '../../../src/types/id'
import { describeShop } from '../../catalog/shops/changes'
import { contactOf } from '../../catalog/shops/contact'
import { shops } from '../../catalog/shops/tables'
import { type Call, type Paging, refuse } from '../../core/call'
import { tellChange } from '../../messaging/operator-notices/changes'
import { districtNamed } from '../../tools/geography/address'
import { takeDocuments } from '../applications/documents'
import { withLegalId } from '../applications/on-behalf'
import { entryApplications } from '../applications/tables'
import { type Acting, countJoined, findWon, type Scout, type ScoutCall, scoutOf, wonFor } from './reach'
import { countProducts, entryRecord, wholeRecord, wonRecord } from './record'

/**
 * One condition, won, limits both the page and the summary. Type and keyword narrow the page
 * alone, so the three totals stay put while somebody searches.
 */
export function listWon(call: ScoutCall<{ business_type?: number; keyword?: string } & Paging>) {
  const { store } = call
  const won = wonFor(store, seenBy(call))
  const type = call.count('经营类型', 1, 4, 'business_type')
  const countOf = (standing: 'pending' | 'rejected') => store.count(entryApplications, [won, { standing }])
  // The approved total leaves out shops that have closed, while the list still shows them with
  // is_closed. The two can therefore differ.
  return {
    ...call.pageOf(entryApplications, [won, type ? { type: type as 1 } : undefined, named(call.text('keyword'))], '-id', entry => wonRecord(store, entry)),
    summary: { approved: countJoined(store, won), pending: countOf('pending'), rejected: countOf('rejected') },
  }
}

/** Who leads employees gives them any of the partner's shops; the phone names them where it wants their own. */
function seenBy(call: Call<Acting, 'employee'>): Scout {
  // Asked first for leaders too, so a phone that names another partner or employee is refused
  // before the view is widened.
  const scout = scoutOf(call)
  const leads = call.caller?.kind === 'employee' && call.employee.role === 'admin'
  // Without the employeeId wonFor takes all of the partner's shops. Admin 4 of partner 1 gets
  // those by naming no employee, and only their own by naming 4. Any other number was refused
  // above.
  return leads && !call.number('employee_id') ? { partnerId: scout.partnerId } : scout
}

/** Employees fill the shelves too: they see what stands on them. */
export function listOwn(call: Call<Acting & { business_type?: number; keyword?: string } & Paging, 'employee'>) {
  const { list, ...rest } = listWon(call)
  // The record's id is the shop's number, not the application's, which is what countProducts
  // needs. It runs one query for each shop on the page.
  return { list: list.map(record => ({ ...record, ...countProducts(call.store, record.id) })), ...rest }
}

/** A shop may have changed its name or phone since it was won. */
function named(keyword: string) {
  // No condition at all, so the list isn't narrowed.
  if (!keyword) return undefined
  // In LIKE these two signs stand for any text and any character. Taken out, "50%" searches for
  // "50".
  const part = `%${keyword.replace(/[%_]/g, '')}%`
  return or(
    like(entryApplications.name, part), like(entryApplications.contactPhone, part), like(entryApplications.address, part),
    sql`${entryApplications.shopId} in (select "id" from ${shops} where ${or(like(shops.name, part), like(shops.phone, part), like(shops.address, part))})`,
  )
}

/** All open shops of the town send each other customers. */
export function listAlliance(call: ScoutCall<{ keyword?: string } & Paging>) {
  const { store } = call
  // Called for its refusal alone. The scout isn't used, since this list doesn't depend on who won
  // the shops.
  scoutOf(call)
  const keyword = call.text('keyword').replace(/[%_]/g, '')
  return call.pageOf(shops, [{ open: true, closed: false }, keyword ? like(shops.name, `%${keyword}%`) : undefined], 'id', ({ id, name, type, address, phone }) =>
    ({ id, name, business_type: type, business_type_name: businessTypeName(type), address, phone, apply_status: 'approved' as const, ...countProducts(store, id) }))
}

/**
 * The path holds the shop's number here, and the application's in showEntry. Both search within
 * what the scout sees, so somebody else's shop is answered like one that doesn't exist.
 */
export const showWon = (call: ScoutCall) => wholeRecord(call.backend, findWon(call, call.pathId()))

export const showEntry = (call: ScoutCall) => entryRecord(
  call.backend, call.store.first(entryApplications, [{ id: call.pathId() }, wonFor(call.store, scoutOf(call))]) ?? refuse('申请不存在'),
)

/**
 * These types check nothing that arrives: "needed" in changeWon does. The legal person's number is
 * required here, but is asked for only if one was sent or is kept.
 */
interface ShopChanges {
  address: string
  name: string
  phone: string
  contact_name?: string
  contact_phone?: string
  business_scene?: string
  legal_person_name: string
  legal_person_id: Id
  id_card_valid_date?: string
  business_license_no?: string
  company_name?: string
  idcard_front_media_id?: string
  idcard_back_media_id?: string
  business_license_media_id?: string
}

/** The account and the shop's photos stay as the payment service holds them: they change by a new application. */
export function changeWon(asked: ScoutCall<ShopChanges>) {
  const entry = findWon(asked, asked.pathId())
  const call = withLegalId(asked, entry)
  const { store, backend: { locker } } = call
  const { shopId, documents } = entry
  // An application that hasn't led to a shop yet has nothing to correct, so it stops here.
  const shop = store.find(shops, shopId) ?? refuse('商家尚未入驻，暂不能修改')
  // Gives the field's text if it fits the form and refuses with the given words if not. The
  // default form asks for at least one character.
  const needed = (field: keyof ShopChanges, why: string, form = /./s) => form.test(call.text(field)) ? call.text(field) : refuse(why)
  const address = needed('address', '请输入店铺地址')
  const contactPhone = needed('phone', '请输入正确的联系电话')
  // A shop whose phone differs from its contact's has a line of its own, which stays. Otherwise
  // both follow the number sent. This must be settled before describeShop writes the new contact.
  const hasOwnLine = shop.phone && shop.phone !== contactOf(store, shop).phone
  // A contact_name that wasn't sent is left out altogether, while one sent empty is passed on as
  // empty. An empty scene keeps the old one.
  describeShop(store, shopId, {
    name: needed('name', '请输入店铺名称'), phone: hasOwnLine ? shop.phone : contactPhone, address, districtCode: districtNamed(address, shop.districtCode),
    ...'contact_name' in call.fields && { contactName: call.text('contact_name') }, contactPhone, scene: call.text('business_scene') || shop.scene,
  })
  // Read again after the change, so that the notice tells what the shop holds now and not what the
  // phone sent.
  const { name, phone, contactName } = store.find(shops, shopId)!
  tellChange(call, shopId, `店铺资料改为：${[name, phone, address, contactName, contactPhone, `法人${call.text('legal_person_name')}`].filter(Boolean).join('，')}`)
  // The legal person's details belong to the application, not to the shop. Fields with a fallback
  // keep their old value when sent empty, so they can't be cleared here. New documents replace
  // those of the same kind and leave the others.
  store.change(entryApplications, entry.id, {
    legalName: needed('legal_person_name', '请输入法人姓名'),
    // It was checked and forgotten, unless it is another now.
    legalId: call.text('legal_person_id') || entry.legalId ? locker.lock(needed('legal_person_id', '请输入正确的身份证号', /^\d{17}[\dXx]$/).toUpperCase()) : '',
    idValidity: call.text('id_card_valid_date') || entry.idValidity,
    licenceNumber: call.text('business_license_no').toUpperCase() || entry.licenceNumber,
    companyName: call.text('company_name') || entry.companyName,
    documents: { ...documents, ...takeDocuments(call, shopId, {
      idcard_front: 'idcard_front_media_id', idcard_back: 'idcard_back_media_id', business_license: 'business_license_media_id',
    }) },
  })
}
