/** What a long answer costs on a slow phone while the user scrolls, in an empty conversation and in a long one. */
import type { CDPSession, Page } from '@playwright/test'
import { shopRecord } from '../server/catalog/shops/record'
import { shops } from '../server/catalog/shops/tables'
import type { Store } from '../server/core/store'
import { privacyEdition } from '../src/legal/editions'
import type { NewMessage } from '../src/types/chat'
import { readBusiness } from '../src/utils/records/shop'
import { delta, done, ScriptedAssistant } from '../tests/scripted-assistant'

const PIECES = 2000
const MESSAGES = 100

interface Phone { page: Page; devtools: CDPSession }

export async function longAnswer(slowPhone: () => Promise<Phone>, url: string, store: Store) {
  return {
    'into an empty conversation': await answer(await slowPhone(), url, []),
    [`into ${MESSAGES} messages`]: await answer(await slowPhone(), url, longConversation(store)),
  }
}

function longConversation(store: Store): NewMessage[] {
  const merchants = store.all(shops, [], { limit: 8 }).map(shop => readBusiness(shopRecord(store, shop)))
  return Array.from({ length: MESSAGES }, (_, i) => i % 2
    ? { role: 'assistant', content: '附近有几家不错的店，都在营业中。\n'.repeat(4), merchants: i % 10 === 1 ? merchants : undefined }
    : { role: 'user', content: '附近有什么好吃的？' })
}

async function answer({ page, devtools }: Phone, url: string, conversation: NewMessage[]) {
  const assistant = await ScriptedAssistant.start(page)
  assistant.answers(async reply => {
    for (let i = 0; i < PIECES; i++) {
      reply.write(delta(i % 40 === 39 ? '。\n' : '好吃'))
      if (i % 2) await new Promise(next => setTimeout(next, 8))
    }
    reply.end(done())
  })
  await page.addInitScript(stored => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, JSON.stringify({ value }))
  }, { has_agreed_privacy: true, agreed_privacy_edition: privacyEdition, chatHistory_guest: conversation })
  await page.goto(url)
  await page.getByRole('listitem').nth(Math.max(0, conversation.length - 1)).waitFor()
  await page.waitForTimeout(1000)

  await page.getByRole('textbox').fill('说说附近的店')
  const frames = page.evaluate(timeFrames)
  await page.waitForTimeout(200)
  // From here on nothing but the app runs in the page: the test's own scripts would be counted too.
  const tasks = await traceTasks(devtools)
  await page.keyboard.press('Enter')
  await page.waitForTimeout(2000)
  for (const yDistance of [600, -600, 900, -900]) {
    await devtools.send('Input.synthesizeScrollGesture', { x: 200, y: 400, yDistance, speed: 1200 })
  }
  const { usual, late } = await frames
  const { all, longest } = await tasks()
  await page.context().close()
  return { 'a piece, ms': round(all / PIECES), 'longest task, ms': round(longest), 'a frame, ms': round(usual), 'one frame in a hundred, ms': round(late) }
}

/** Runs in the page until the answer is over: the time from frame to frame. */
async function timeFrames() {
  const times: number[] = []
  for (let last = performance.now(), begun = false; ;) {
    const now = await new Promise<number>(requestAnimationFrame)
    times.push(now - last)
    last = now
    const writing = document.querySelector('.writing') !== null
    if (begun && !writing) break
    begun ||= writing
  }
  times.sort((a, b) => a - b)
  return { usual: times[Math.floor(times.length / 2)], late: times[Math.floor(times.length * 0.99)] }
}

interface TraceEvent { name: string; pid: number; tid: number; tdur?: number; args: { name?: string } }

/** Notes what the page's own thread works; what other programs take from the machine doesn't count. */
async function traceTasks(devtools: CDPSession) {
  const threads = new Map<string, number[]>()
  const pages = new Set<string>()
  devtools.on('Tracing.dataCollected', ({ value }) => {
    for (const { name, pid, tid, tdur = 0, args } of value as unknown as TraceEvent[]) {
      const thread = `${pid} ${tid}`
      if (name === 'thread_name' && args.name === 'CrRendererMain') pages.add(thread)
      if (name === 'ThreadControllerImpl::RunTask') threads.set(thread, [...threads.get(thread) ?? [], tdur / 1000])
    }
  })
  await devtools.send('Tracing.start', { transferMode: 'ReportEvents', traceConfig: { includedCategories: ['toplevel'] } })
  return async () => {
    const complete = new Promise(resolve => devtools.once('Tracing.tracingComplete', resolve))
    await devtools.send('Tracing.end')
    await complete
    const sums = [...pages].map(thread => threads.get(thread) ?? [])
      .map(times => ({ all: times.reduce((sum, time) => sum + time, 0), longest: Math.max(...times) }))
    return sums.reduce((busiest, thread) => thread.all > busiest.all ? thread : busiest)
  }
}

const round = (value: number) => Math.round(value * 10) / 10
