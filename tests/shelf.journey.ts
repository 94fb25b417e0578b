/** A shop fills its shelf from photos and words, and keeps it in order. */
import { products } from '../server/catalog/products/tables'
import { expect, Phone, test } from './phone'

const samples = new URL('../server/tools/photos/samples/', import.meta.url).pathname

async function takePhoto({ top, page }: Phone, prompt: string, photo: string) {
  await top.getByRole('button', { name: prompt }).click()
  const picker = page.waitForEvent('filechooser')
  await top.getByRole('button', { name: '从相册选择' }).click()
  await (await picker).setFiles(`${samples}${photo}.jpg`)
}

test('a photo and a sentence become a product that residents find at its price', async ({ phone }) => {
  const { top, page, backend } = phone
  await phone.login('merchant', 2)
  await phone.open('/pages/merchant/ai-create-product')
  await takePhoto(phone, '点击拍摄或选择商品照片', 'package')
  await top.getByRole('button', { name: '确认裁剪' }).click()
  await expect(top.getByText('已裁剪为正方形')).toBeVisible()

  await top.getByRole('button', { name: 'AI识别建品' }).click()
  await expect(phone.toast('请先输入商品描述')).toBeVisible()
  await top.getByLabel('商品描述').fill('野桂花蜜，39.8元一瓶')
  await takePhoto(phone, '重新拍照', 'menu')
  await top.getByRole('button', { name: '取消' }).click()
  await top.getByRole('button', { name: 'AI识别建品' }).click()
  await expect(top.getByLabel('商品名称')).toHaveValue('野桂花蜜')
  await expect(top.getByLabel('规格')).toHaveValue('500g')

  await top.getByLabel('价格（元）').fill('三十八')
  await top.getByRole('button', { name: '确认创建' }).click()
  await expect(phone.toast('价格请填写数字')).toBeVisible()
  await top.getByLabel('价格（元）').fill('38元')
  // Impatient fingers create it once.
  await top.getByRole('button', { name: '确认创建' }).dblclick()
  await expect(phone.toast('商品创建成功')).toBeVisible()
  const made = backend.store.all(products, { name: '野桂花蜜' })
  expect(made).toMatchObject([{ price: 3800, onSale: true, pictures: [expect.stringContaining('/media/uploads/')] }])

  await expect(top).toHaveAttribute('data-page', 'pages/chat/chat')
  await phone.open(`/pages/mall/product-detail?id=${made[0].id}`)
  await expect(page.locator('.page:visible').getByText('¥38').first()).toBeVisible()
})

test('a shelf is read from one photo, put right, created at once, and kept in order', async ({ phone }) => {
  const { top, backend } = phone
  await phone.login('merchant', 2)
  await phone.open('/pages/merchant/ai-create-product')
  await takePhoto(phone, '点击拍摄或选择货架照片', 'package')
  await expect(phone.toast('没有读到价签')).toBeVisible()
  await takePhoto(phone, '点击拍摄或选择货架照片', 'shelf')
  await top.getByRole('button', { name: '¥45.9' }).click()
  await top.getByLabel('价格').fill('42')
  await top.getByLabel('名称').fill('珍珠米')
  await top.getByLabel('库存').fill('0')
  await top.getByRole('button', { name: '批量创建（6个）' }).click()
  await expect(phone.toast('成功创建6个商品')).toBeVisible()
  expect(backend.store.first(products, { name: '珍珠米' })).toMatchObject({ price: 4200, stock: 0, shopId: 15, onSale: true })
  // Its tag had no price.
  expect(backend.store.first(products, { name: '帆布购物袋' }, '-id')).toMatchObject({ price: 0, onSale: false })

  await expect(top).toHaveAttribute('data-page', 'pages/chat/chat')
  await phone.open('/pages/merchant/ai-product-list')
  const rice = top.getByRole('article', { name: '珍珠米' })
  await rice.getByRole('button', { name: '下架' }).click()
  await top.getByRole('button', { name: '确认' }).click()
  await expect(phone.toast('已下架')).toBeVisible()

  await rice.getByRole('button', { name: '编辑' }).click()
  await expect(top.getByRole('radio', { name: '下架' })).toBeChecked()
  await top.getByLabel('售价').fill('39.5')
  await top.getByRole('button', { name: '+ 添加值' }).click()
  await top.getByLabel('第1组第2个规格值', { exact: true }).fill('10kg')
  await top.getByRole('radio', { name: '上架', exact: true }).click()
  await top.getByRole('button', { name: '保存修改' }).click()
  await expect(rice.getByText('¥39.5')).toBeVisible()
  expect(backend.store.first(products, { name: '珍珠米' })).toMatchObject({ onSale: true, specs: [{ name: '5kg', price: 3950 }, { name: '10kg', price: 3950 }] })

  await rice.getByRole('button', { name: '编辑' }).click()
  await top.getByRole('button', { name: '删除', exact: true }).first().click()
  await top.getByRole('button', { name: '确认', exact: true }).click()
  await expect(top.getByRole('heading', { name: '商品管理' })).toBeVisible()
  await expect(rice).toBeHidden()

  await top.getByRole('article', { name: '双溪新米' }).getByRole('button', { name: '编辑' }).click()
  await top.getByLabel('第1组第2个规格值', { exact: true }).fill('10斤装')
  await top.getByLabel('第1组第2个规格值的价格').fill('75')
  await top.getByLabel('售价').fill('35')
  await expect(top.getByText('顾客付¥35至¥168')).toBeVisible()
  // What pearls add isn't what they cost.
  await top.getByLabel('第1组第3个规格值的价格').fill('2')
  await top.getByRole('button', { name: '保存修改' }).click()
  await expect(top.getByText('顾客选“25斤”，总共只付¥2？')).toBeVisible()
  await top.getByRole('button', { name: '不是' }).click()
  await top.getByLabel('第1组第3个规格值的价格').fill('加2')
  await top.getByRole('button', { name: '保存修改' }).click()
  await expect(phone.toast('保存成功')).toBeVisible()
  expect(backend.store.find(products, 1501)!.specs).toMatchObject([{ name: '5斤', price: 3500 }, { name: '10斤装', price: 7500 }, { name: '25斤', price: 3700 }])
})

test('an employee creates a price list for a shop of theirs, and it waits for the merchant', async ({ phone }) => {
  const { top, backend } = phone
  await phone.login('merchant', 2)
  await phone.login('employee')
  await phone.open('/pages/merchant/ai-create-product?employee_mode=1&business_id=23&business_name=%E6%8B%BE%E5%89%AA%E9%80%A0%E5%9E%8B&business_type=2')
  await expect(top.getByText('当前商家：拾剪造型')).toBeVisible()
  await takePhoto(phone, '点击拍摄或选择价目表照片', 'price-list')
  await top.getByRole('button', { name: '儿童剪发' }).click()
  await top.getByRole('button', { name: '删除此服务' }).click()
  await top.getByRole('button', { name: '批量创建（4个）' }).click()
  await expect(phone.toast('成功创建4个服务')).toBeVisible()
  expect(backend.store.first(products, { shopId: 23 }, '-id')).toMatchObject({ name: '头皮护理', price: 12800, duration: 60, type: 2, onSale: false })
})

test('an employee changes what a shop of theirs sells, while another shop is logged in on their phone', async ({ phone }) => {
  const { top, backend } = phone
  await phone.login('merchant', 2)
  await phone.login('employee')
  await phone.open('/pages/employee/product-management?business_id=23&business_type=2')
  const care = top.getByRole('article', { name: '头皮护理' })
  await care.getByRole('button', { name: '编辑' }).click()
  await top.getByLabel('价格', { exact: true }).fill('118')
  await top.getByRole('radio', { name: '下架' }).click()
  await top.getByRole('button', { name: '保存修改' }).click()
  await expect(care).toContainText('¥118')
  expect(backend.store.first(products, { shopId: 23, name: '头皮护理' })).toMatchObject({ price: 11800, onSale: false })
  // Only its merchant puts it on sale again.
  await care.getByRole('button', { name: '编辑' }).click()
  await expect(top.getByText('由商家审核后上架')).toBeVisible()
})

test('a shop sorts its products under headings of its own', async ({ phone }) => {
  const { top } = phone
  await phone.login('merchant', 1)
  await phone.open('/pages/merchant/product-category')
  await top.getByRole('button', { name: 'AI创建' }).click()
  await top.getByLabel('门店描述').fill('我是做卤菜店')
  await top.getByRole('button', { name: '生成分类' }).click()
  await top.getByLabel('第1个分类名称').fill('')
  await top.getByLabel('第2个分类名称').fill('鲜果茶')
  await top.getByRole('button', { name: '确认创建' }).click()
  await expect(phone.toast('成功创建 3 个分类')).toBeVisible()

  await top.getByRole('article', { name: '礼盒' }).getByRole('button', { name: '删除' }).click()
  await top.getByRole('button', { name: '确认删除' }).click()
  await expect(top.getByRole('article', { name: '礼盒' })).toBeHidden()
})

test('two phones change the same product, and neither undoes the other’s work', async ({ phone, browser }) => {
  const { store } = phone.backend
  const product = store.first(products, { shopId: 1, onSale: true })!
  const second = new Phone(await (await browser.newContext()).newPage(), phone.backend)
  const shown = ({ top }: Phone, name = product.name) => top.getByRole('article', { name, exact: true })
  for (const each of [phone, second]) {
    await each.login('merchant')
    await each.agree()
    await each.open('/pages/merchant/restaurant-product-list')
    await shown(each).getByRole('button', { name: '编辑' }).click()
  }
  await phone.top.getByLabel('名称').fill('新名字')

  await second.top.getByLabel('售价').fill('21')
  await second.top.getByLabel('库存').fill('3')
  await second.top.getByRole('radio', { name: '下架' }).click()
  await second.top.getByRole('button', { name: '保存修改' }).click()
  await expect(shown(second)).toContainText('¥21')

  await phone.top.getByRole('button', { name: '保存修改' }).click()
  await expect(shown(phone, '新名字')).toContainText('¥21')
  expect(store.find(products, product.id)).toMatchObject({ name: '新名字', price: 2100, stock: 3, onSale: false })
})
