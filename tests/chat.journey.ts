/** The conversation with the assistant: questions, answers while they are written, and what is kept. */
import { members } from '../server/identity/accounts/tables'
import { expect, type Phone, test } from './phone'
import { delta, done, event, ScriptedAssistant } from './scripted-assistant'

const pause = (ms: number) => new Promise(next => setTimeout(next, ms))
const messages = (phone: Phone) => phone.top.getByRole('list', { name: '对话' }).getByRole('listitem')

async function ask(phone: Phone, question: string) {
  await phone.top.getByRole('textbox').fill(question)
  await phone.top.getByRole('textbox').press('Enter')
}

/** A finger that draws the page down, to what stands further up. */
const dragDown = (phone: Phone, distance: number) => phone.touch(Array.from({ length: distance / 5 + 2 }, (_, step) => ({ x: 200, y: 200 + 5 * Math.max(0, step - 1) })))

test.describe('a newcomer', () => {
  test.use({ newcomer: true })

  test('asks as a guest where to eat, looks at a shop, comes back to the same place and finds it all again later', async ({ phone }) => {
    await phone.open()
    await phone.top.getByRole('button', { name: '游客模式浏览' }).click()
    await phone.top.getByRole('button', { name: '知道了' }).click()
    await phone.top.getByRole('button', { name: '附近美食' }).click()
    await expect(phone.top.getByText('思考中...')).toBeVisible()
    await expect(phone.top.getByText('思考中...')).toBeHidden()

    const shop = messages(phone).last().getByRole('button', { name: '进店看看' }).first()
    const name = await shop.locator('b').innerText()
    await shop.click()
    await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
    await expect(phone.top).toContainText(name)
    await phone.page.goBack()
    await expect(shop).toBeInViewport()

    await phone.page.reload()
    await expect(phone.top.getByRole('button', { name: '进店看看' }).first()).toContainText(name)
  })
})

test('an answer appears while it is written, however its bytes are cut, and is there again after a restart', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  let finish = () => {}
  assistant.answers(async reply => {
    const bytes = Buffer.from(delta('老街的牛肉面') + event('weather', { sky: 'blue' }) + 'data: {broken\n: a comment\n')
    const inCharacter = bytes.indexOf('街') + 1
    reply.write(bytes.subarray(0, inCharacter))
    await pause(100)
    reply.write(bytes.subarray(inCharacter))
    await new Promise<void>(resolve => { finish = resolve })
    reply.end(delta('很香') + event('card', { cards: [{ type: 'search_shop', name: '老街面馆', id: 7 }, {}] })
      + event('suggestions', { suggestions: [{ text: '换一家', query: '还有别的面馆吗' }] }) + done('talk-1'))
  })
  await phone.open()
  await ask(phone, '  附近有面吗 ')
  await expect(messages(phone).last()).toHaveText('老街的牛肉面')
  await expect(phone.top.getByText('思考中...')).toBeVisible()

  // One may type on, but a second question waits for the end of the answer.
  await ask(phone, '第二个问题')
  expect(assistant.questions.map(({ query, session_id }) => ({ query, session_id }))).toEqual([{ query: '附近有面吗', session_id: undefined }])
  finish()
  await expect(phone.top.getByText('思考中...')).toBeHidden()
  await expect(phone.top.getByRole('textbox')).toHaveValue('第二个问题')

  assistant.answers(delta('有') + done('talk-1'))
  await phone.top.getByRole('button', { name: '换一家' }).click()
  await expect(messages(phone).nth(3)).toHaveText('换一家')
  await expect(messages(phone).last()).toHaveText('有')
  expect(assistant.questions[1]).toMatchObject({ query: '还有别的面馆吗', session_id: 'talk-1' })

  await phone.page.reload()
  await expect(messages(phone)).toHaveCount(5)
  await phone.top.getByRole('button', { name: '老街面馆' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
  expect(phone.page.url()).toContain('id=7')
})

test('every answer ends, and says so when something went wrong', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  await phone.open()
  const endings: [ending: string, expected: string, script: Parameters<ScriptedAssistant['answers']>[0]][] = [
    ['no event at all', 'AI服务暂时不可用', reply => reply.writeHead(500).end('{"status":0}')],
    ['no connection', '网络错误', reply => reply.destroy()],
    ['a refusal after some text', '问题太长了', delta('好的') + event('error', { message: '问题太长了' })],
    ['text without a last event', '好的', delta('好的')],
    ['a connection that breaks in the middle', '好的连接中断，回答可能不完整', async reply => {
      reply.write(delta('好的'))
      await expect(messages(phone).last()).toHaveText('好的')
      reply.destroy()
    }],
  ]
  for (const [ending, expected, script] of endings) {
    await test.step(ending, async () => {
      assistant.answers(script)
      await ask(phone, ending)
      await expect(messages(phone).last()).toHaveText(expected)
      await expect(phone.top.getByText('思考中...')).toBeHidden()
      // What wasn't answered can be sent again.
      await expect(phone.top.getByRole('textbox')).toHaveValue(expected.startsWith('好的') ? '' : ending)
    })
  }
})

test('an answer that falls silent for a minute is over, and the next question can be asked', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  await phone.page.clock.install()
  assistant.answers(reply => reply.write(delta('我想想')))
  await phone.open()
  await ask(phone, '在吗')
  await expect(messages(phone).last()).toHaveText('我想想')
  await phone.page.clock.runFor(61000)
  await expect(messages(phone).last()).toHaveText('我想想连接中断，回答可能不完整')
  await expect(phone.top.getByText('思考中...')).toBeHidden()
})

test('clearing while an answer is written drops it and begins a new conversation', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(delta('你好') + done('talk-1'))
  await phone.open()
  await ask(phone, '你好')
  await expect(messages(phone).last()).toHaveText('你好')

  assistant.answers(async reply => {
    for (let i = 0; i < 50; i++) {
      reply.write(delta('还有'))
      await pause(40)
    }
    reply.end(done('talk-1'))
  })
  await ask(phone, '说说附近的店')
  await expect(messages(phone).last()).toContainText('还有还有')
  await phone.top.getByRole('button', { name: '我的' }).click()
  await phone.top.getByRole('menuitem', { name: '清空记录' }).click()
  await phone.top.getByRole('button', { name: '确认' }).click()
  await expect(phone.toast('已清空')).toBeVisible()
  await expect(messages(phone)).toHaveText([/请问有什么可以帮您/])

  assistant.answers(delta('重新开始') + done())
  await ask(phone, '在吗')
  await expect(messages(phone)).toHaveText(['', '在吗', '重新开始'])
  expect(assistant.questions.at(-1)).not.toHaveProperty('session_id')
})

test('who reads further up is left there while the answer grows; their next question brings them back', async ({ phone }) => {
  await phone.store('chatHistory_guest', Array.from({ length: 30 }, (_, i) => ({ role: 'assistant', content: `回答${i}` })))
  const assistant = await ScriptedAssistant.start(phone.page)
  let writing = true
  assistant.answers(async reply => {
    for (let i = 0; writing && !reply.destroyed; i++) {
      reply.write(delta(`第${i}行\n`))
      await pause(20)
    }
    reply.end(delta('说完了') + done())
  })
  await phone.open()
  await expect(messages(phone)).toHaveCount(30)
  await ask(phone, '慢慢说')
  await expect(phone.top.getByText('第40行')).toBeAttached()
  await expect(messages(phone).last().getByText('第').last()).toBeInViewport()
  await dragDown(phone, 300)
  writing = false
  await expect(phone.top.getByText('说完了')).toBeAttached()
  await expect(phone.top.getByText('说完了')).not.toBeInViewport()

  assistant.answers(delta('好') + done())
  // Their finger still scrolls while they send it.
  await messages(phone).last().evaluate(row => addEventListener('keydown', () => { row.closest('.overflow-y-auto')!.scrollTop -= 9 }, { once: true, capture: true }))
  await ask(phone, '继续')
  await expect(messages(phone).last()).toBeInViewport()
})

test('a conversation stays with the person who began it', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(delta('记住了') + done())
  await phone.login('member')
  await phone.open()
  await phone.page.evaluate(() => ['memberToken', 'memberInfo', 'token'].forEach(key => localStorage.removeItem(key)))
  await ask(phone, '我的秘密')
  await expect(messages(phone).last()).toHaveText('记住了')
  await phone.page.reload()
  await expect(messages(phone)).toHaveCount(1)
  expect(await phone.stored('chatHistory_guest')).toBeUndefined()
})

test('the chat below starts again when somebody else has logged in above it', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(delta('记住了') + done())
  await phone.login('member')
  await phone.open()
  await ask(phone, '我的秘密')
  await phone.top.getByRole('button', { name: '我的' }).click()
  await phone.top.getByRole('menuitem', { name: '个人中心' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/my')
  const token = phone.backend.tokens.issue({ kind: 'member', id: 2 })
  await phone.page.evaluate(next => {
    localStorage.setItem('memberInfo', JSON.stringify({ value: '{"id":2}' }))
    for (const key of ['memberToken', 'token']) localStorage.setItem(key, JSON.stringify({ value: next }))
  }, token)
  await phone.page.goBack()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  await expect(phone.top.getByText('我的秘密')).toHaveCount(0)
  await expect(messages(phone)).toHaveCount(1)
})

test('with a full storage the conversation goes on, and the user is told that it will not last', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(delta('在这里') + done())
  await phone.open()
  await phone.page.evaluate(() => {
    for (let size = 1 << 22; size > 1; size >>= 1) {
      try {
        localStorage.setItem(`filler ${size}`, 'x'.repeat(size))
      } catch {
        // The next one is smaller.
      }
    }
  })
  await ask(phone, '字'.repeat(10000))
  await expect(phone.toast('聊天记录只保留到退出应用')).toBeVisible()
  await expect(messages(phone).last()).toHaveText('在这里')
  await ask(phone, '还在吗')
  await expect(messages(phone)).toHaveCount(5)
})

test('a merchant who has asked enough as a guest isn’t asked for again at each return', async ({ phone }) => {
  const guest = phone.backend.store.add(members, { nickname: '游客', guestDevice: 'phone' })
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(event('error', { message: '今日次数已达上限' }))
  await phone.login('merchant')
  await phone.login('member', guest.id)
  await phone.open()
  await ask(phone, '再问一个')
  await expect(messages(phone).last()).toHaveText('今日次数已达上限')
  await phone.top.getByRole('button', { name: '我的' }).click()
  await phone.top.getByRole('menuitem', { name: '切换主题' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/theme')
  await phone.page.goBack()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  await expect(phone.top.getByText('思考中...')).toHaveCount(0)
  expect(assistant.questions).toHaveLength(1)
})

test('a guest who has asked enough for today is led to the login, and then gets their answer', async ({ phone }) => {
  const assistant = await ScriptedAssistant.start(phone.page)
  assistant.answers(event('error', { message: '今日次数已达上限' }))
  await phone.open()
  await ask(phone, '再问一个')
  await expect(phone.top.getByRole('dialog', { name: '温馨提示' })).toContainText('今日对话次数已达上限，登录后可继续使用')
  await phone.top.getByRole('button', { name: '立即登录' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/login/login')

  assistant.answers(delta('有的') + done())
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '微信接入' }).click()
  await phone.page.getByRole('button', { name: '以示例居民登录' }).click()
  await expect(messages(phone).last()).toHaveText('有的')
  await expect(messages(phone).nth(1)).toHaveText('再问一个')
})
