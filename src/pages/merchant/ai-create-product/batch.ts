/** Many products from one photo: what the three kinds of shop read, show and send. */
import { apiEndpoints as at } from '@/shared/endpoints'
import type { Raw } from '@/shared/records/fields'
import type { FieldsOf } from '@/types/call'
import { countFrom, priceFrom, type Typed } from '../shelf/typed'
import type { Mode } from './acting'

/** A row as it goes back with the corrections; some of its fields can be typed in. */
export interface Row { name: string; description: string; spec?: string; unit?: string; stock?: Typed; duration?: Typed; status?: number; [field: string]: unknown }

interface Detail { field: 'spec' | 'unit' | 'stock' | 'duration' | 'description'; label: string; placeholder: string; numeric?: true }

type RecognisePath = typeof at.aiRecognizeShopProducts | typeof at.aiRecognizeMenu | typeof at.aiRecognizeBooking
type CreatePath = typeof at.aiBatchCreateShopProducts | typeof at.aiBatchCreateMenu | typeof at.aiBatchCreateBookingServices

export interface BatchTexts {
  title: string
  subtitle: string
  prompt: string
  reading: string
  unread: string
  failedReading: string
  /** Names the rows that were found, and those that were created. */
  found: string
  made: string
  creating: string
  nothing: string
  recogniseAt: RecognisePath
  createAt: CreatePath
  priceField: 'sell_price' | 'price'
  details: Detail[]
  /** Rows can be taken out, down to none. */
  canBeEmpty?: true
  /** Corrections of what was read go back to the recognition. */
  learns?: true
  rowOf: (raw: Raw, defaults: Raw) => Row
  body: (rows: Row[], cover: string, isEmployee: boolean, defaults: Raw) => FieldsOf<`POST ${CreatePath}`>
}

/** The first that is neither empty nor 0. */
const given = <Value>(...values: [...unknown[], Value]) => values.find(Boolean) as Value ?? values.at(-1) as Value
const priceOf = (row: Row, index: number, field: 'sell_price' | 'price') => priceFrom(row[field] as Typed, `第${index + 1}个`)

const templateFields = { status: 1, ischecked: 0, givescore: 0, fenhongset: 0, commissionset: 0, freighttype: 2 }

export const batches: Record<Mode, BatchTexts> = {
  product: {
    title: '多品创建', subtitle: '拍一张货架照片，AI批量识别所有商品', prompt: '点击拍摄或选择货架照片',
    reading: 'AI正在识别商品...', unread: '未能识别商品', failedReading: '商品批量识别失败',
    found: '商品', made: '商品', creating: '正在批量创建商品...', nothing: '没有可创建的商品',
    recogniseAt: at.aiRecognizeShopProducts, createAt: at.aiBatchCreateShopProducts,
    priceField: 'sell_price', learns: true,
    details: [
      { field: 'spec', label: '规格', placeholder: '如：500g' },
      { field: 'unit', label: '单位', placeholder: '个' },
      { field: 'stock', label: '库存', placeholder: '100', numeric: true },
      { field: 'description', label: '描述', placeholder: '商品描述（选填）' },
    ],
    rowOf: (raw, defaults) => ({
      name: given(raw.name, ''),
      sell_price: given(raw.sell_price, 0),
      market_price: given(raw.sell_price, 0),
      spec: given(raw.spec, ''),
      unit: given(raw.unit, defaults.unit, '个'),
      description: given(raw.description, ''),
      stock: given(raw.stock, defaults.stock, 100),
      ...Object.fromEntries(Object.entries(templateFields).map(([field, usual]) => [field, defaults[field] ?? usual])),
      category_id: given(raw.category_id, 0),
    }),
    body: (rows, cover_image, isEmployee, defaults) => ({
      product_type: 'retail',
      products: rows.map((row, index) => {
        const price = priceOf(row, index, 'sell_price')
        return { ...row, sell_price: price, market_price: price, stock: countFrom(row.stock ?? '', given(defaults.stock, 100)), cover_image, status: isEmployee ? 0 : row.status }
      }),
    }),
  },
  menu: {
    title: '多品创建', subtitle: '拍一张菜单照片，AI批量识别所有菜品', prompt: '点击拍摄或选择菜单照片',
    reading: 'AI正在识别菜单...', unread: '未能识别菜单', failedReading: '菜单识别失败',
    found: '商品', made: '菜品', creating: '正在批量创建...', nothing: '没有可创建的商品',
    recogniseAt: at.aiRecognizeMenu, createAt: at.aiBatchCreateMenu,
    priceField: 'sell_price',
    details: [
      { field: 'spec', label: '规格', placeholder: '如：大份' },
      { field: 'unit', label: '单位', placeholder: '份' },
      { field: 'description', label: '描述', placeholder: '商品描述（选填）' },
    ],
    rowOf: raw => ({
      name: given(raw.name, ''), sell_price: given(raw.sell_price, 0), spec: given(raw.spec, ''), unit: given(raw.unit, '份'),
      description: given(raw.description, ''), taste_tags: given(raw.taste_tags, null),
    }),
    body: rows => ({ dishes: rows.map((row, index) => {
      const price = priceOf(row, index, 'sell_price')
      return { ...row, sell_price: price, price }
    }) }),
  },
  booking: {
    title: '多品创建', subtitle: '拍一张价目表照片，AI批量识别所有服务', prompt: '点击拍摄或选择价目表照片',
    reading: 'AI正在识别服务项目...', unread: '识别失败', failedReading: '识别失败',
    found: '服务', made: '服务', creating: '正在批量创建...', nothing: '没有可创建的服务',
    recogniseAt: at.aiRecognizeBooking, createAt: at.aiBatchCreateBookingServices,
    priceField: 'price', canBeEmpty: true,
    details: [
      { field: 'duration', label: '时长（分钟）', placeholder: '分钟', numeric: true },
      { field: 'description', label: '描述', placeholder: '服务描述（选填）' },
    ],
    rowOf: raw => ({ name: given(raw.name, ''), price: given(raw.price, ''), duration: given(raw.duration, '30'), description: given(raw.description, '') }),
    body: rows => ({ services: rows.map((row, index) => ({ ...row, price: priceOf(row, index, 'price'), duration: countFrom(row.duration ?? '', 30) })) }),
  },
}

interface Correction { field: string; original?: unknown; corrected: unknown }

/** Where the shown rows differ from what was read, the page's own additions included. */
export function correctionsOf(shown: Row[], read: Raw[]): Correction[] {
  return shown.flatMap((row, index) => Object.entries(row).flatMap(([field, corrected]) => {
    const original = read[index]?.[field]
    return JSON.stringify(corrected) === JSON.stringify(original) ? [] : { field, original, corrected }
  }))
}
