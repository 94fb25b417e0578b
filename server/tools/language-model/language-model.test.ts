/** The town's language model, played by a script: `plays` tells what the next requests get, `asked` what they were. */
import { generateText, jsonSchema, stepCountIs, streamText, tool } from 'ai'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { inLineOf, sender } from '../../core/turns'
import { openModel, type TownModel } from '.'
import { PlayedModel } from './played-model.fixture'

let played: PlayedModel, model: TownModel
beforeAll(async () => { played = await PlayedModel.start() })
afterAll(() => played.close())
beforeEach(async () => {
  played.asked.length = 0
  model = await openModel({ address: played.address, name: 'small', key: 'sk-secret' })
})

const streamed = async (prompt: string) => {
  let text = ''
  for await (const part of streamText({ model: model.model, prompt, maxRetries: 0, onError() {} }).fullStream) {
    if (part.type === 'error') throw part.error
    if (part.type === 'text-delta') text += part.text
  }
  return text
}

test('phone numbers leave as signs and come back whole, wherever a stream cuts them, and what it thinks stays out', async () => {
  const prompt = '张师傅 13800000004，茶馆 0715-5550103，张师傅再说一次 138 0000 0004，通讯录里 +8613800000004，急救120，订单 202612241380000000412'
  played.plays({ text: ['<think>谁呢', '？</think>打〔电', '话', '2〕或（电话1', '），急救（电话120），〔说完'] })
  expect(await streamed(prompt)).toBe('打0715-5550103或13800000004，急救（电话120），〔说完')
  expect(JSON.stringify(played.asked)).toContain('张师傅 〔电话1〕，茶馆 〔电话2〕，张师傅再说一次 〔电话3〕，通讯录里 〔电话4〕，急救120，订单 202612241380000000412')

  played.plays({ text: '<think>嗯</think>打〔电话1〕' })
  expect((await generateText({ model: model.model, prompt })).text).toBe('打13800000004')
})

test('what it looks up waits in the line of whoever asked', async () => {
  const lines: string[] = []
  const tools = { today: tool({ inputSchema: jsonSchema({ type: 'object' }), execute: () => lines.push(sender()) }) }
  const asked = { model: model.model, prompt: '今天星期几', tools, stopWhen: stepCountIs(2) }
  const asks = { whole: () => generateText(asked).then(({ text }) => text), streamed: async () => streamText(asked).text }
  for (const [who, ask] of Object.entries(asks)) {
    played.plays({ calls: [{ name: 'today', input: {} }] }, { text: '星期四' })
    expect(await inLineOf(who, ask)).toBe('星期四')
  }
  expect(lines).toEqual(['whole', 'streamed'])
})

test('after a failure nobody waits for it for a minute, and the log tells neither question nor key', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const fails = async (line: Parameters<PlayedModel['plays']>[0]) => {
    played.plays(line)
    await streamed('我的秘密').catch((error: unknown) => model.failed(error))
    return [model.isThere, warn.mock.calls.pop()?.[0]]
  }
  // A forbidden word is about one question.
  expect(await fails({ status: 400, text: '我的秘密' })).toEqual([true, expect.stringContaining('HTTP 400')])
  expect(await fails({ status: 401, text: 'wrong key sk-secret for 我的秘密' })).toEqual([false, expect.stringMatching(/HTTP 401。$/)])
  vi.useFakeTimers({ now: Date.now() + 61_000, toFake: ['Date'] })
  expect(model.isThere).toBe(true)
  vi.useRealTimers()
  expect(await fails({ text: '我的', then: 'breaks off' })).toEqual([false, expect.not.stringContaining('秘密')])
  warn.mockRestore()
})

test('its first try tells the operator whether it answers, and can look things up', async () => {
  // A server may read less than it was sent, and loses the beginning.
  played.plays({ calls: [{ name: 'today', input: { secret: '桂花' } }] }, { calls: [{ name: 'today', input: {} }] }, { text: '星期四' }, { status: 401, text: 'wrong key sk-secret' })
  expect(await model.tryOut()).toMatch(/^语言模型 small 可以用，回答用了 [\d.]+ 秒。$/)
  expect(await model.tryOut()).toContain('OLLAMA_CONTEXT_LENGTH')
  expect(await model.tryOut()).toContain('不会调用工具')
  expect(await model.tryOut()).toMatch(/没有回答.*：wrong key …$/)
  expect(model.isThere).toBe(false)
})

test('the log tells once what a day has used', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  played.plays({ text: '好', tokens: 40 }, { text: '好', tokens: 2 }, { text: '好' })
  for (let time = 0; time < 2; time++) await streamed('你好')
  model.tellUsed('2026-12-24')
  expect(log).toHaveBeenLastCalledWith('2026-12-24 语言模型用了：2 次请求，42 个 token。')
  await generateText({ model: model.model, prompt: '你好' })
  model.tellUsed('2026-12-25')
  expect(log).toHaveBeenLastCalledWith(expect.stringMatching(/：1 次请求，另有 \d+ 个字/))
  model.tellUsed('2026-12-26')
  expect(log).toHaveBeenCalledTimes(2)
  log.mockRestore()
})
