/** Both assistants with a language model, which a script plays: what it looks up is true, what it says is checked, and where it fails plain rules answer. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../../src/types/identity'
import { shops } from '../../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { openModel } from '../../tools/language-model'
import { type Asked, type Line, PlayedModel } from '../../tools/language-model/played-model.fixture'

/**
 * Shared by all the tests below, so what one of them stores or uses up is still there for the
 * next.
 */
let played: PlayedModel, backend: RunningBackend
beforeAll(async () => {
  played = await PlayedModel.start()
  backend = await startBackend({ port: 0, settings: { answerPace: 0 } })
})
beforeEach(async () => {
  // Emptied in place, so `asked` holds only what the present test caused. The model is opened anew
  // because one that failed is passed over for a while, and because a test may have put in one
  // with less patience.
  played.asked.length = 0
  backend.settings.languageModel = await openModel({ address: played.address, name: 'small', patience: 3000 })
})
afterAll(async () => {
  // The backend goes first, while the model that it calls is still there.
  await backend.close()
  played.close()
})

/**
 * Every field is declared for every event, though each type carries its own: pieces of text,
 * cards, suggestions, or the session and who answered.
 */
interface Event { type: string; data: { content: string; cards: { name: string }[]; suggestions: { text: string }[]; session_id: string; model: string } }

/**
 * Without a kind no token is sent, and the question comes from somebody not logged in; otherwise
 * it is always the one with id 1.
 */
async function send(path: string, body: object, kind?: IdentityKind) {
  const headers = { 'Content-Type': 'application/json', ...kind && { token: backend.tokens.issue({ kind, id: 1 }) } }
  return fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
}
/** What the phone makes of a stream. */
async function asks(query: string, session_id?: string) {
  const text = await (await send('ai-chat/chat/stream', { query, session_id }, 'member')).text()
  // Each event is one line; the first six characters, “data: ”, are cut off before parsing.
  const events = text.split('\n').filter(line => line.startsWith('data: ')).map(line => JSON.parse(line.slice(6)) as Event)
  // Cards and suggestions replace those sent before, so the last ones count, while pieces of text
  // add up. A stream without “done” fails the test here.
  const last = (type: string) => events.findLast(event => event.type === type)?.data
  return {
    text: events.filter(({ type }) => type === 'delta').map(({ data }) => data.content).join(''), cards: last('card')?.cards.map(({ name }) => name),
    chips: last('suggestions')?.suggestions.map(({ text }) => text), session: last('done')!.session_id, by: last('done')!.model,
  }
}
/**
 * The merchant's answer comes whole, as JSON, and the talk so far is sent along with each question
 * instead of a session.
 */
const advises = async (question: string, history: object[] = []) => ((await (await send('merchant/ai-ask', { question, history }, 'merchant')).json()) as { data: { answer: string } }).data.answer
const looksUp = (name: string, input: object): Line => ({ calls: [{ name, input }] })

test('a resident’s question is looked up, and what the answer names can be tapped', async () => {
  const { name, phone } = backend.store.find(shops, 1)!
  // Lines are played one for each request: two lookups, then a function that gets the third
  // request and can check what the tools found.
  played.plays(looksUp('search_town', { words: ['奶茶'] }), looksUp('own_records', { table: 'coupons' }), asked => {
    const found = asked.messages.filter(({ role }) => role === 'tool').map(({ content }) => content).join()
    expect(found).toContain(name)
    // Numbers stay in the town.
    expect(found).not.toContain(phone)
    // The model sees a sign such as 〔电话1〕 in place of the number; it is read out of the result, as
    // a model would copy it.
    const [, sign] = new RegExp(`"name":"${name}".*?(〔电话\\d+〕)`).exec(found)!
    // The sign is broken after two characters, between two pieces, so the backend must join them
    // before it can put the number in.
    return { text: [`“${name}`, `”最近，电话${sign.slice(0, 2)}`, `${sign.slice(2)}。`, '你还有一张“新客剪发券”。'] }
  })
  const told = await asks('哪里喝奶茶近，我有券吗')
  // The phone stands where the sign was, and the chips come from both lookups: a call to the shop,
  // and the coupons.
  expect(told).toMatchObject({ text: `“${name}”最近，电话${phone}。你还有一张“新客剪发券”。`, cards: expect.arrayContaining([expect.any(String)]), chips: expect.arrayContaining([`打给${name}`, '我的优惠券']), by: 'small' })

  // The talk is remembered.
  played.plays({ text: '不客气。' })
  await asks('谢谢', told.session)
  expect(JSON.stringify(played.asked.at(-1)!.messages)).toContain('哪里喝奶茶近')
})

test('a sentence that names what nobody looked up isn’t shown, and the model hears why', async () => {
  // The second line is played because the first was turned back: its request ends with the reason,
  // and only its text reaches the resident.
  played.plays({ text: '可以去“金龙大酒楼”，电话13812345678。' }, asked => {
    expect(asked.messages.at(-1)!.content).toContain('查不到')
    return { text: '本地没有查到这样的店。' }
  })
  expect((await asks('哪里能摆酒席')).text).toBe('本地没有查到这样的店。')
})

test.each<[what: string, line: Line]>([
  ['is away', { status: 503 }], ['breaks off', { text: '我看', then: 'breaks off' }], ['never answers', { then: 'falls silent' }], ['talks nonsense', { text: '%%%%' }],
])('where it %s the rules answer, and the next question doesn’t wait for it', async (_, line) => {
  // Silence would last the full 3000 otherwise; 400 is enough to see it given up.
  if (line.then === 'falls silent') backend.settings.languageModel = await openModel({ address: played.address, name: 'small', patience: 400 })
  // Played twice, so that a second try, if there is one, meets the same fault.
  played.plays(line, line)
  expect(await asks('安家茶电话多少')).toMatchObject({ text: expect.stringContaining('0715-5550101') as string, by: '本地规则助手' })
  // The merchant's question goes to the same model. After a failed connection it must not be asked
  // at all; after nonsense it may be, twice at most, since it does answer.
  const before = played.asked.length
  expect(await advises('昨天收了多少')).toContain('昨天收款')
  expect(played.asked.length - before).toBeLessThanOrEqual(line.text === '%%%%' ? 2 : 0)
})

test('in danger the first help comes at once, and the model goes on beneath it, in the next question too', async () => {
  played.plays({ text: '让他侧躺，别喂水。' }, { text: '不要喂，跟他说“别怕”。' })
  const first = await asks('我爸突然说话不清楚，嘴歪了')
  // The help stands first and the model's words on a new line beneath it.
  expect(first.text).toMatch(/^马上打 120[^]*\n让他侧躺，别喂水。$/)
  expect(first.chips![0]).toBe('打给急救 120')
  const next = await asks('给他喝点水可以吗', first.session)
  // The help isn't repeated in the second answer, but the button to call stays.
  expect(next).toMatchObject({ text: '不要喂，跟他说“别怕”。', chips: ['打给急救 120'] })
  // The first message tells the model what was already shown, so it can go on from there.
  expect(JSON.stringify(played.asked.at(-1)!.messages[0])).toContain('马上打 120')
  // What only sounds like one it judges itself, and knows that nobody was told anything yet.
  played.plays(asked => ({ text: asked.messages[0].content!.includes('已经给他看了') ? '接着说。' : '先让她躺平。' }))
  // Only the rule for help already shown holds “已经给他看了”, so the reply gives away which rule the
  // model got.
  expect(await asks('我妈走着走着就软下去了')).toMatchObject({ text: '先让她躺平。' })
  // The first talk goes on here: the danger is remembered even when the model fails.
  played.plays({ status: 500 })
  // Without it the same help is told again.
  expect((await asks('要不要扶他起来', first.session)).text).toMatch(/^马上打 120/)
})

test('a merchant’s question is looked up in the shop’s own records', async () => {
  // The answer is the count out of the tool's own result, so two digits or more show that the
  // records were really read.
  played.plays(looksUp('look_up', { table: 'takings', from: '2026-12-01', to: '2026-12-31', by: 'day' }), asked => ({ text: `${(JSON.parse(asked.messages.at(-1)!.content!) as { count: number }).count}笔。` }))
  expect(await advises('这个月几笔')).toMatch(/^\d{2,}笔。$/)
  // A word that the table doesn't know is a fault that it can mend.
  played.plays(looksUp('look_up', { table: 'takings', only: ['白付'] }), asked => ({ text: asked.messages.at(-1)!.content!.includes('能分的') ? '微信、支付宝能分。' : '坏了。' }))
  expect(await advises('白付收了多少')).toBe('微信、支付宝能分。')
  // A condition may stand twice in a table, for two ways to ask for it.
  played.plays(looksUp('look_up', { table: 'visits', by: 'is' }), asked => {
    const { count, groups } = JSON.parse(asked.messages.at(-1)!.content!) as { count: number; groups: string[] }
    return { text: `${groups.filter(group => Number(/：(\d+)/.exec(group)![1]) > count).length}组太多，共${groups.length > 1 ? '几' : '零'}组。` }
  })
  expect(await advises('会员来了几次')).toBe('0组太多，共几组。')
})

test('an answer without an end is cut after a whole sentence', async () => {
  // The model would send 9000 characters and then never finish. The 667 sentences kept make 2001
  // characters, and the last of them is whole.
  played.plays({ text: Array.from({ length: 3000 }, () => '好的。'), then: 'falls silent' })
  expect((await asks('你好')).text).toMatch(/^(好的。){667}$/)
})

test('however much it asks for, it gets what an answer needs', async () => {
  const results = (asked: Asked) => asked.messages.filter(({ role }) => role === 'tool').map(({ content }) => content!)
  // The words of one call are 29,000 characters long, so handing them back for only four calls
  // would already pass the limit of 100,000 checked below.
  const calls = Array.from({ length: 30 }, () => ({ name: 'search_town', input: { words: Array.from({ length: 100 }, (_, at) => `${at}号`.repeat(100)) } }))
  played.plays({ calls }, asked => {
    // Of the 30 calls 20 get a result; the others are answered too, but not with records.
    expect(results(asked).filter(found => found.startsWith('{'))).toHaveLength(20)
    expect(results(asked).join().length).toBeLessThan(100_000)
    return { text: '没有。' }
  })
  expect((await asks('附近有什么')).text).toBe('没有。')
})

test('what a tool can’t read is refused with what it can, and a number in quotes is one', async () => {
  let found: { error?: string; rows?: object[] }[] = []
  // “year” isn't among the choices and -1 is below the minimum: one error names both. In the
  // second call '0' is read as the number 0, so no rows come back.
  played.plays(looksUp('look_up', { table: 'cards', by: 'year', limit: -1 }), looksUp('look_up', { table: 'cards', limit: '0', sort_by: '还有' }), asked => {
    found = asked.messages.filter(({ role }) => role === 'tool').map(({ content }) => JSON.parse(content!) as typeof found[number])
    return { text: '好。' }
  })
  await advises('谁的卡里钱最多')
  expect(found).toMatchObject([{ error: 'by要写：day、month、weekday、hour、who、part、is；limit要写：数字，最小0' }, { rows: [] }])
})

test('a new talk that begins like an old one knows nothing of what that looked up', async () => {
  const history = [{ role: 'user', content: '今天收了多少' }, { role: 'assistant', content: '没有。' }, { role: 'user', content: '那昨天呢' }]
  // The first question takes two lines, the lookup and the answer; the other three take one each.
  played.plays(looksUp('look_up', { table: 'reviews' }), { text: '没有。' }, { text: '没有。' }, { text: '没有。' }, { text: '没有。' })
  // Earlier lookups are written into the first message as calls, so “look_up({” there shows that
  // the model was told of them.
  const knows = async (question: string, talk?: object[]) => { await advises(question, talk); return played.asked.at(-1)!.messages[0].content!.includes('look_up({') }
  // The order matters. The second question continues the first and knows its lookup; the third
  // begins anew with the same words and forgets it, so the fourth, though its history is the same,
  // finds nothing.
  expect([await knows('今天收了多少'), await knows('那昨天呢', history), await knows('今天收了多少'), await knows('那昨天呢', history)]).toEqual([false, true, false, false])
})

test('whoever makes up a new phone for each question, or a danger, doesn’t keep the model busy', async () => {
  // Asks 220 times, one after another. `answered` adds up the status, 1 for an answer and 0 for a
  // refusal; `byModel` counts the requests that reached the model.
  const count = async (path: string, body: (turn: number) => object, login?: 'merchant') => {
    played.asked.length = 0
    played.plays(...Array.from({ length: 220 }, () => ({ text: '好。' })))
    let answered = 0
    for (let turn = 0; turn < 220; turn++) answered += (await (await send(path, body(turn), login)).json()).status
    return { answered, byModel: played.asked.length }
  }
  // A new device each time doesn't help: 30 are answered and 190 refused.
  expect(await count('ai-chat/chat', turn => ({ query: '你好', device_id: `made up ${turn}` }))).toEqual({ answered: 30, byModel: 30 })
  // A danger is never refused: all 220 get an answer, 170 of them with the model and 50 without
  // it.
  expect(await count('ai-chat/chat', () => ({ query: '家里煤气味好大' }))).toEqual({ answered: 220, byModel: 170 })
  const { answered, byModel } = await count('merchant/ai-ask', () => ({ question: '店里煤气味好大' }), 'merchant')
  expect(answered).toBe(220)
  // Only an upper bound, since the tests above have asked as the same merchant.
  expect(byModel).toBeLessThanOrEqual(200)
})
