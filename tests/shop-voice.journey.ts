/** A shop says who it is and what is new, and people find it by that. */
import { runCommand } from '../server/core/commands'
import { posts } from '../server/messaging/community/tables'
import { expect, test } from './phone'

test('what a merchant writes into the profile outlives a reload, and leads people to the shop', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/merchant-seo')
  const { top } = phone
  await expect(top.getByText('57%')).toBeVisible()
  await top.getByLabel('品牌故事').fill('我们只用当年的桂花。')
  await top.getByRole('group', { name: '服务特色' }).getByRole('button', { name: '添加' }).click()
  await top.getByRole('dialog').getByRole('textbox').fill('茶艺体验课')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await top.getByRole('button', { name: '一键AI丰满' }).click()
  await expect(phone.toast('画像已丰满')).toBeVisible()
  await expect(top.getByText('客户可找到您')).toBeVisible()
  await expect(top.getByLabel('品牌故事')).toHaveValue('我们只用当年的桂花。')
  await top.getByRole('button', { name: '保存修改' }).click()
  await expect(phone.toast('保存成功')).toBeVisible()

  const picker = phone.page.waitForEvent('filechooser')
  await top.getByRole('button', { name: '上传照片' }).click()
  await phone.page.route('**/api/ai-product/upload-file', route => route.abort(), { times: 1 })
  await (await picker).setFiles(['lucky-bag', 'default-store'].map(name => `public/static/${name}.png`))
  await expect(phone.toast('已上传1张，1张未能上传')).toBeVisible()
  await top.getByRole('button', { name: '设为封面' }).last().click()
  await expect(phone.toast('已设封面')).toBeVisible()
  await phone.page.reload()
  await expect(top.getByLabel('品牌故事')).toHaveValue('我们只用当年的桂花。')
  await expect(top.getByRole('button', { name: '查看第4张照片' })).toContainText('封面')

  await phone.open('/pages/chat/chat')
  await top.getByRole('textbox').fill('哪里有茶艺体验课')
  await top.getByRole('textbox').press('Enter')
  await expect(top.getByRole('listitem').last()).toContainText('安家茶手作奶茶')
})

test('a shop’s post is written by the AI, and read by everybody after its review', async ({ phone }) => {
  await phone.login('merchant')
  await phone.login('member', 2)
  await phone.open('/pages/merchant/ai-posts')
  const { top } = phone
  await top.getByRole('button', { name: 'AI 一键生成' }).click()
  await top.getByRole('button', { name: '特色推荐' }).click()
  await top.getByRole('button', { name: '让AI帮我写' }).click()
  const draft = top.getByRole('region', { name: 'AI 生成预览' })
  await expect(draft).toContainText('金桂珍珠奶茶')
  await draft.getByRole('button', { name: '编辑' }).click()
  await top.getByLabel('帖子标题').fill('今天桂花到货')
  await top.getByRole('button', { name: '保存' }).click()
  await draft.getByRole('button', { name: '发布' }).click()
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.toast('发布成功，审核中')).toBeVisible()
  await expect(top.getByText('剩余 29 篇')).toBeVisible()
  const post = top.getByRole('article').filter({ hasText: '今天桂花到货' })
  await expect(post).toContainText('待审核')

  runCommand(phone.backend, ['community-approve', 'post', String(phone.backend.store.first(posts, { title: '今天桂花到货' })!.id)])
  await top.getByRole('tab', { name: '已通过' }).click()
  await post.getByRole('button', { name: '查看' }).click()
  await expect(top.getByRole('heading', { name: '今天桂花到货' })).toBeVisible()
  await expect(top).toContainText('商户')
})
