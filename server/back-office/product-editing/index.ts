/** The merchant's side of what the town sells: putting it on the shelf, and keeping the shelf in order. */
import type { Id } from '../../../src/types/id'
import { products } from '../../catalog/products/tables'
import { area, del, get, post, put, sameAs } from '../../core/area'
import { type KeeperCall, type Paging, refuse } from '../../core/call'
import {
  changeCategory, createCategory, createFromTemplate, createProposed, deleteCategory, listCategories, proposeCategories,
} from './categories'
import { categoryTemplates } from './category-templates'
import { createProduct, createProducts, type NewProduct } from './create'
import { createTended, deleteTended, listTended } from './employee'
import { deleteProduct, findOwn, productsOfKind, switchSale, updateProduct } from './keep'
import { readMenu, readPriceList, readShelf, readText } from './recognise'
import { merchantProduct, serviceRecord } from './record'
import { corrections } from './tables'

declare module '../../core/calls' { interface Areas { catalogue: typeof catalogueAnswers } }
export const catalogueAnswers = area({
  aiAnalyzeProductText: post(readText),
  aiRecognizeShopProducts: post(readShelf),
  aiRecognizeMenu: post(readMenu),
  aiRecognizeBooking: post(readPriceList),
  aiProductFeedback: post(keepCorrections),

  aiCreateProductV2: post((call: KeeperCall<NewProduct>) => ({ id: createProduct(call, call.tendedShop, 1).id })),
  aiCreateProductV: sameAs('aiCreateProductV2'),
  aiCreateProduct: post(createDishOrService),
  aiCreateService: sameAs('aiCreateProduct'),
  aiBatchCreateShopProducts: post((call: KeeperCall<{ products?: NewProduct[] }>) => ({ success_count: createProducts(call, call.field('products'), () => 1) })),
  aiBatchCreateMenu: post((call: KeeperCall<{ dishes?: NewProduct[] }>) => ({ success: createProducts(call, call.field('dishes'), () => 4) })),
  // A price list doesn't say where the service takes place: the shop's own kind does.
  aiBatchCreateBookingServices: post((call: KeeperCall<{ services?: NewProduct[] }>) => ({ success_count: createProducts(call, call.field('services'), ({ type }) => type === 3 ? 3 : 2) })),

  aiProductList: post((call: KeeperCall<{ product_type?: string } & Paging>) => call.pageOf(products, productsOfKind(call), '-id', row => merchantProduct(call.store, row))),
  restaurantProductList: sameAs('aiProductList'),
  aiBookingServiceList: [get(listServices), post(listServices)],
  aiProductDetail: get((call: KeeperCall<{ id?: Id; product_type?: string }>) => merchantProduct(call.store, findOwn(call))),
  aiProductUpdate: post(updateProduct),
  aiProductToggleStatus: post(switchSale),
  restaurantProductToggleStatus: sameAs('aiProductToggleStatus'),
  aiBookingServiceToggleStatus: sameAs('aiProductToggleStatus'),
  aiProductDelete: post(deleteProduct),

  staffProducts: [get(listTended), del('/:id', deleteTended)],
  productsBatchCreate: post(createTended),

  productCategoryList: get(listCategories),
  productCategoryCreate: post(createCategory),
  productCategoryUpdate: put('/:id', changeCategory),
  productCategoryDelete: del('/:id', deleteCategory),
  productCategoryTemplates: get(() => ({ list: categoryTemplates.map(({ id, name, description, categories }) => ({ id, name, description, categories })) })),
  productCategoryCreateFromTemplate: post('/:id', createFromTemplate),
  productCategoryAiGenerate: post(proposeCategories),
  productCategoryBatchCreate: post(createProposed),
})

function createDishOrService(call: KeeperCall<NewProduct & { product_type?: string; service_type?: number }>) {
  const type = call.text('product_type') === 'food' ? 4 : call.number('service_type') === 3 ? 3 : 2
  return { id: createProduct(call, call.tendedShop, type).id }
}

/** A food shop's cards hold for its dishes. */
function listServices(call: KeeperCall<{ product_type?: string } & Paging>) {
  return call.pageOf(products, productsOfKind(call, call.tendedShop.type === 4 ? 'food' : 'service'), '-id', row => serviceRecord(call.store, row))
}

/** Nothing here learns from them yet; they are kept for what will. */
function keepCorrections(call: KeeperCall<{ corrections: unknown; original_result: unknown; corrected_result: unknown; recognition_type?: string; template_id?: Id; created_by_type?: string }>) {
  const list = (name: 'corrections' | 'original_result' | 'corrected_result') => {
    const items = call.field(name)
    return Array.isArray(items) ? items : refuse('反馈格式有误')
  }
  call.store.add(corrections, {
    shopId: call.tendedShop.id, subject: call.text('recognition_type'),
    corrections: list('corrections'), original: list('original_result'), corrected: list('corrected_result'),
  })
}
