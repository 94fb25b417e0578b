import { test } from './phone'
import { delta, done, event, ScriptedAssistant } from './scripted-assistant'
import { shopRecord } from '../server/records'
const pause = (ms: number) => new Promise(next => setTimeout(next, ms))
test('glide', async ({ phone }) => {
  const { store } = phone.backend
  const a = await ScriptedAssistant.start(phone.page)
  a.answers(async r => {
    for (let i = 0; i < 150; i++) { r.write(delta(i % 9 === 8 ? '。\n' : '好吃的')); await pause(25) }
    r.write(event('card', { cards: store.town.shops.slice(0, 6).map(s => ({ ...shopRecord(store, s), type: 'search_shop' })) }))
    await pause(300)
    r.end(event('suggestions', { suggestions: [{ text: '换一家' }] }) + done())
  })
  await phone.store('chatHistory_guest', Array.from({ length: 60 }, (_, i) => ({ role: i % 2 ? 'assistant' : 'user', content: `回答${i}` })))
  await phone.open()
  await phone.page.waitForTimeout(1000)
  const log = phone.page.evaluate(async () => {
    const s = document.querySelector('ol')!.parentElement!.parentElement!
    const out: number[] = []; const t0 = performance.now()
    while (performance.now() - t0 < 5500) { await new Promise(requestAnimationFrame); out.push(Math.round(s.scrollHeight - s.clientHeight - s.scrollTop)) }
    return out
  })
  await phone.page.getByRole('textbox').fill('x'); await phone.page.keyboard.press('Enter')
  console.log((await log).join(' '))
})
