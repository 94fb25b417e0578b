import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Caller } from '../../core/call'
import { runCommand } from '../../core/commands'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { lastDayIn } from './promotions'
import { write } from './writer'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Asker = number | Caller | undefined

async function ask(asker: Asker, method: string, path: string, body?: object) {
  const caller = typeof asker === 'number' ? { kind: 'member' as const, id: asker } : asker
  const headers = { 'Content-Type': 'application/json', ...caller && { token: backend.tokens.issue(caller) } }
  return (await fetch(backend.url + path, { method, headers, body: body && JSON.stringify(body) })).json()
}
const get = (asker: Asker, path: string) => ask(asker, 'GET', path)
const post = (asker: Asker, path: string, body: object = {}) => ask(asker, 'POST', path, body)
const command = (...words: string[]) => runCommand(backend, words)

test('what one resident publishes another reads, likes and answers, until its author takes it back', async () => {
  const content = '<b>谁</b>捡到了伞😀 13800000001 https://example.com'
  const { data: { id } } = await post(1, '/api/ugc/post', { content, tags: '求助，伞', images: ['/media/town/view-river-0.svg'] })
  expect((await get(2, '/api/ugc/posts?city_code=421200')).data.list[0]).toMatchObject({ id, content, tags: ['求助', '伞'], member_name: '小安' })
  expect((await get(2, '/api/ugc/posts?city_code=420100')).data.list.map((post: { id: number }) => post.id)).not.toContain(id)

  expect((await post(2, `/api/ugc/like/${id}`)).data).toMatchObject({ liked: true, like_count: 1 })
  expect((await post(3, `/api/ugc/post/${id}/like`)).data).toMatchObject({ liked: true, like_count: 2 })
  expect((await post(2, `/api/ugc/post/${id}/like`)).data).toMatchObject({ liked: false, like_count: 1 })
  expect((await post(2, `/api/ugc/comment/${id}`, { content: `在咖啡店${'\n'.repeat(3000)}吧台` })).data).toMatchObject({ content: '在咖啡店 吧台' })
  expect(await post(2, `/api/ugc/comment/${id}`, { content: '占楼'.repeat(300) })).toMatchObject({ status: 0, msg: '评论不能超过500字' })
  expect((await get(1, `/api/ugc/post/${id}`)).data).toMatchObject({ like_count: 1, comment_count: 1, is_liked: false })

  expect(await ask(2, 'DELETE', `/api/ugc/post/${id}`)).toMatchObject({ status: 0, msg: '只能删除自己发布的内容' })
  expect(await ask(1, 'DELETE', `/api/ugc/post/${id}`)).toMatchObject({ status: 1 })
  expect(await post(2, `/api/ugc/comment/${id}`, { content: '还在吗' })).toMatchObject({ status: 0, msg: '内容不存在或已删除' })
})

test('the assistant finds what was published, unless its author said no', async () => {
  await post(1, '/api/ugc/post', { title: '蓝雨伞找到了', content: '在咖啡店' })
  await post(1, '/api/ugc/post', { title: '蓝雨伞的诗', content: '雨落在伞上', is_private: 1 })
  await post(1, '/api/ugc/service/list', { title: '上门磨菜刀', description: '剪刀也磨' })
  const told = async (query: string) => (await post(2, '/api/ai-chat/chat', { query })).data.ai_reply
  expect(await told('社区里有人说蓝雨伞吗')).toContain('蓝雨伞找到了')
  expect(await told('社区里有人说蓝雨伞吗')).not.toContain('诗')
  expect(await told('哪里可以磨菜刀')).toContain('上门磨菜刀')
})

test('nobody publishes without a phone number, nor as a guest', async () => {
  backend.store.change(members, 9, { phone: null })
  expect(await post(9, '/api/ugc/post', { content: '你好' })).toMatchObject({ status: 0, msg: '请先绑定手机号' })
  const guest = (await post(undefined, '/api/auth/guest-login', { device_id: 'a-phone' })).data.id
  for (const path of ['/api/ugc/post', '/api/ugc/service/list', '/job/job-posting/create', '/api/ugc/comment/1']) {
    expect(await post(guest, path, { title: '你好', description: '你好', content: '你好' })).toMatchObject({ status: 0 })
  }
})

test('what the word list catches is seen by its author alone, until an operator has looked', async () => {
  const { data: { id, ...caught } } = await post(1, '/api/ugc/post', { content: '兼职刷 单，日结' })
  expect(caught).toMatchObject({ status: 2, status_text: '审核中' })
  expect(await get(2, `/api/ugc/post/${id}`)).toMatchObject({ status: 0 })
  expect((await get(1, '/api/ugc/my-posts')).data.posts[0]).toMatchObject({ id, status: 2 })

  const comment = await post(1, '/api/ugc/comment/1', { content: '网赌来钱快' })
  const seen = async (asker: number) => (await get(asker, '/api/ugc/comments/1')).data.comments.find(({ id }: { id: number }) => id === comment.data.id)
  expect([await seen(1), await seen(2)]).toMatchObject([{ status: 2, content: '网赌来钱快' }, undefined])
  expect(command('community')).toContain(`post ${id}（帖子）：兼职刷 单`)
  expect(() => command('community-reject', 'comment', String(comment.data.id))).toThrow('写明原因')
  command('community-reject', 'comment', String(comment.data.id), '赌博')
  command('community-approve', 'post', String(id))
  expect([await seen(1), await seen(2)]).toMatchObject([{ status: 3, content: '' }, undefined])
  expect(await get(2, `/api/ugc/post/${id}`)).toMatchObject({ status: 1 })
  expect(() => command('community-reject', String(id), '赌博')).toThrow('请在编号前面写类型')
  expect(() => command('community-approve', 'post', '9999')).toThrow('没有找到 post 9999')
})

test.each([
  ['service', '便民服务', '/api/ugc/service/list', '/api/ugc-service'], ['post', '帖子', '/api/ugc/post', '/api/ugc/post'],
])('a %s is found by its words, taken back and published again; its author hears why, for as long as nobody sees it', async (kind, called, list, one) => {
  // The other one, in the same words, stays taken back.
  const [id, other] = (await Promise.all([1, 2].map(() => post(1, list, { title: '代办贷款', description: '三天到账', content: '三天到账' })))).map(({ data }) => data.id)
  const isSeen = async () => (await get(2, `${one}/${id}`)).status
  expect(command('community', '三天到账')).toContain(`${kind} ${id}（${called}，已公开）：代办贷款 / 三天到账`)
  command('community-reject', kind, String(id), '像诈骗')
  command('community-reject', kind, String(id), '是诈骗')
  command('community-reject', kind, String(other), '重复')
  const told = async () => (await get(1, '/api/member-notice/list')).data.list.filter(({ title }: { title: string }) => title === `您的${called}未通过审核`)
  expect([await isSeen(), await told()]).toMatchObject([0, [{ content: expect.stringMatching(/代办贷款.*重复/) }, { content: expect.stringMatching(/代办贷款.*是诈骗/) }]])
  expect(command('community-approve', kind, String(id))).toContain(`npm run town -- community-reject ${kind} ${id} 原因`)
  expect(() => command('community-approve', kind, String(id))).toThrow('早就公开了')
  expect([await isSeen(), await told()]).toMatchObject([1, [{ content: expect.stringContaining('重复') }]])
})

test('jobs, services and promotions stand in their own lists, by the name of their region, and open by their id', async () => {
  const job = { title: '招厨师', description: '会做湖北菜', job_category_id: 1, job_type: 1, salary_min: '6000', urgency: true, contact_phone: '0715' }
  const ids = {
    offer: (await post(1, '/job/job-posting/create', job)).data.id,
    seeker: (await post(1, '/job/job-seeking/create', { name: '小安', self_intro: '会做饭', expected_salary_max: 5000 })).data.id,
    service: (await post(1, '/api/ugc/service/list', { title: '修伞', description: '什么伞都修', service_category_id: 12 })).data.id,
    promotion: (await post(1, '/api/ugc/post', {
      type: 'promotion', title: '伞八折', content: '只到月底', business_id: 4, extra_data: { original_price: 50, promotion_price: '40', merchant_name: '伞铺', valid_until: '2099-12-31' },
    })).data.id,
  }
  const first = async (path: string) => (await get(2, path)).data.list[0]
  const here = encodeURIComponent('咸安区')
  expect(await first(`/job/job-posting/list?district=${here}`)).toMatchObject({ id: ids.offer, salary_min: '6000', urgency: true, salary_negotiable: false })
  expect(await first(`/job/job-seeking/list?city=${encodeURIComponent('咸宁市')}`)).toMatchObject({ id: ids.seeker, name: '小安', self_intro: '会做饭' })
  expect(await first(`/api/ugc/service/list?category_id=12&district=${here}`)).toMatchObject({ id: ids.service, category_name: '其他' })
  expect(await first(`/api/promotion/list?category_id=4&district=${here}`)).toMatchObject({ id: ids.promotion, business_name: '邻居小安分享 · 伞铺', promotion_price: '40' })
  expect((await get(2, `/api/promotion/list?category_id=4&district=${encodeURIComponent('洪山区')}`)).data.list).not.toContainEqual(expect.objectContaining({ id: ids.promotion }))

  expect((await get(2, `/api/ugc-job/${ids.seeker}`)).data).toMatchObject({ type: 'job-seeking', salary_max: '5000' })
  expect((await get(2, `/api/ugc-job/${ids.offer}`)).data).toMatchObject({ type: 'job-posting', category_name: '餐饮服务', contact_phone: '0715' })
  // Its category is nobody's shop.
  expect((await get(2, `/api/ugc/post/${ids.promotion}`)).data).toMatchObject({ is_merchant: false, post_type: 1 })
  expect((await get(2, `/api/ugc/post/${ids.promotion}`)).data.business_id).toBeUndefined()
  expect(await post(1, '/job/job-posting/create', { ...job, salary_min: -3 })).toMatchObject({ status: 0, msg: '金额有误' })
})

test('a shop’s post goes out by its own merchant, waits for review, and counts for its month', async () => {
  // No resident is linked to their login.
  const merchant: Caller = { kind: 'merchant', id: 3 }
  const draft = (await post(merchant, '/api/merchant-posts/ai-generate', { business_id: 25, keywords: ['特色推荐'] })).data
  expect(draft).toMatchObject({ title: expect.stringContaining('第一次来，先试'), post_type: 'product' })
  for (const stranger of [1, 2]) expect(await post(stranger, '/api/merchant-posts/publish', { business_id: 25, ...draft })).toMatchObject({ status: 0, code: 403 })
  expect(await post(2, '/api/merchant-posts/publish', { business_id: 1, ...draft })).toMatchObject({ status: 1, data: { business_id: 1 } })

  const { used, limit } = (await get(merchant, '/api/merchant-posts/quota')).data
  const { data: { id } } = await post(merchant, '/api/merchant-posts/publish', draft)
  expect((await get(merchant, '/api/merchant-posts/my?status=2')).data).toMatchObject({ list: [{ id, status: 2 }], totalPages: 1 })
  expect(await ask({ kind: 'merchant', id: 1 }, 'DELETE', `/api/merchant-posts/${id}`)).toMatchObject({ status: 0 })
  expect(await ask(merchant, 'DELETE', `/api/merchant-posts/${id}`)).toMatchObject({ status: 1 })
  expect((await get(merchant, '/api/merchant-posts/my?status=2')).data.list).toEqual([])

  for (let left = limit - used - 2; left > 0; left--) await post(merchant, '/api/merchant-posts/publish', { content: '早' })
  const last = await Promise.all([1, 2].map(() => post(merchant, '/api/merchant-posts/publish', { content: '晚' })))
  expect(last.map(({ status }) => status).sort()).toEqual([0, 1])
  expect((await get(merchant, '/api/merchant-posts/quota')).data).toMatchObject({ used: limit, remaining: 0, canPost: false })
})

test.each([
  ['job-posting', '帮我写一条招聘，安家茶招早班店员两名，3200-4200元，在淦河大道118号上班，有健康证',
    { title: '安家茶招早班店员两名', salary_min: '3200', salary_max: '4200', company_name: '安家茶', work_address: '淦河大道118号', requirements: '有健康证' }],
  ['secondhand', '九成新自行车，原价899，380元出，淦河大道自提，13800000001',
    { category: '运动户外', original_price: '899', selling_price: '380', contact_phone: '13800000001', location: '淦河大道' }],
  ['promotion', '双人套餐原价128现在88，到12月31日，书台街36号', { original_price: '128', promotion_price: '88', valid_until: '12月31日', address: '书台街36号' }],
  ['job-seeking', '退休电工，会修水电、装灯', { skills: '修水电,装灯', expected_salary_min: '' }],
  ['service', '通马桶、通地漏，60元起，咸安城区都能去', { service_tags: '通马桶,通地漏', price_desc: '60元起', service_area: '咸安城区' }],
])('the writer of a %s takes from “%s” what its form asks for', (kind, said, fields) => {
  expect(write(kind, said)).toMatchObject(fields)
})

test.each([['2027-01-05', '2027-01-05'], ['1月5日', '2027-01-05'], ['12.31', '2026-12-31'], ['2月30日', ''], ['月底', '']])('a promotion until %s ends on %s', (written, day) => {
  expect(lastDayIn(written, '2026-12-23')?.slice(0, 10) ?? '').toBe(day)
})
