/** One product from a photo and a description: what the three kinds of shop say and ask differently. */
import { apiEndpoints as at } from '@/shared/endpoints'
import { numberOf, type RawOf, textOf } from '@/shared/records/fields'
import type { DataOf, FieldsOf } from '@/types/call'
import { groupsIn, readGroups, type TypedGroup } from '../shelf/sizes'
import { countFrom, priceFrom } from '../shelf/typed'
import type { Mode } from './acting'

export interface Form {
  name: string
  price: string
  spec: string
  /** Where it comes in several. */
  specs: TypedGroup[]
  unit: string
  description: string
  duration: string
  /** 2 in the shop, 3 at the customer's. */
  serviceType: number
  serviceArea: string
}

export const emptyForm = (): Form => ({ name: '', price: '', spec: '', specs: [], unit: '份', description: '', duration: '30', serviceType: 2, serviceArea: '' })

type CreatePath = typeof at.aiCreateProductV2 | typeof at.aiCreateProduct

export interface SingleTexts {
  title: string
  subtitle: string
  prompt: string
  /** The photo is cut to a square first; the analysis sees it, and a gift coupon may come with the product. */
  isGoods?: true
  photoTaken: string
  example: string
  undescribed: string
  analysing: string
  unread: string
  failedReading: string
  /** What the form calls the thing. */
  thing: string
  unnamed: string
  created: string
  createAt: CreatePath
  analysisFields: { product_type?: string }
  body: (form: Form, cover: string) => FieldsOf<`POST ${CreatePath}`>
}

const goodsBody = ({ name, price, spec, specs, unit, description }: Form, cover_image: string) => ({ name, spec, spec_options: groupsIn(specs, price), unit, description, cover_image })

export const singles: Record<Mode, SingleTexts> = {
  product: {
    title: '单品创建', subtitle: '拍一张商品照片，描述后AI识别创建', prompt: '点击拍摄或选择商品照片',
    isGoods: true,
    photoTaken: '已裁剪为正方形',
    example: '描述您要创建的商品，例如：红烧肉，大份38元，小份22元，按份卖',
    undescribed: '请先输入商品描述', analysing: 'AI正在分析...', unread: 'AI未能识别商品信息', failedReading: 'AI识别失败',
    thing: '商品', unnamed: '请填写名称', created: '商品创建成功', createAt: at.aiCreateProductV2,
    analysisFields: {},
    body(form, cover) {
      if (!form.price) throw '请填写价格'
      const price = priceFrom(form.price)
      return { ...goodsBody(form, cover), price, sell_price: price, stock: 100 }
    },
  },
  menu: {
    title: '单品创建', subtitle: '拍一张菜品照片，描述后AI识别创建', prompt: '点击拍摄或选择菜品照片',
    photoTaken: '已选择菜品照片',
    example: '描述您要创建的菜品，例如：红烧肉，大份38元，小份22元',
    undescribed: '请描述菜品信息', analysing: 'AI正在识别...', unread: '识别失败', failedReading: '识别失败',
    thing: '菜品', unnamed: '请填写菜品名称', created: '菜品创建成功', createAt: at.aiCreateProduct,
    analysisFields: { product_type: 'food' },
    body: (form, cover) => ({ ...goodsBody(form, cover), sell_price: priceFrom(form.price), product_type: 'food' }),
  },
  booking: {
    title: '单品创建', subtitle: '拍一张服务照片，描述后AI识别创建', prompt: '点击拍摄或选择服务照片',
    photoTaken: '已选择服务照片',
    example: '描述您要创建的服务，例如：上门保洁，每小时50元，服务范围5公里内',
    undescribed: '请描述服务信息', analysing: 'AI正在识别...', unread: '识别失败', failedReading: '识别失败',
    thing: '服务', unnamed: '请填写服务名称', created: '服务创建成功', createAt: at.aiCreateService,
    analysisFields: { product_type: 'service' },
    body: ({ name, price, duration, description, serviceType, serviceArea }, cover_image) => ({
      name, price: priceFrom(price), duration: countFrom(duration, 30), description, service_type: serviceType, service_area: serviceArea, cover_image,
    }),
  },
}

type Analysis = RawOf<DataOf<'POST /api/ai-product/analyze-text'>>

/** What the analysis found; the rest keeps its usual value. */
export function readAnalysis(data: Analysis | Analysis[]): Form {
  const raw = Array.isArray(data) ? data[0] ?? {} : data
  const usual = emptyForm()
  return {
    name: textOf(raw, 'name', 'title'),
    price: textOf(raw, 'price', 'sell_price'),
    spec: textOf(raw, 'spec'),
    specs: readGroups(raw.spec_options),
    unit: textOf(raw, 'unit') || usual.unit,
    description: textOf(raw, 'description'),
    duration: textOf(raw, 'duration') || usual.duration,
    serviceType: numberOf(raw, 'service_type') || usual.serviceType,
    serviceArea: textOf(raw, 'service_area'),
  }
}
