/*
 * Runs the composables without mounting a component, in bare effect scopes or on a hand-made page,
 * and checks which replies count, what is told and what is asked for again. Where order matters,
 * `answeredLater` hands out promises that the test settles itself, so an old answer can arrive
 * after a new one. `onPage` provides a page to the composables and `comeBack` runs its show hooks.
 * Toasts go to an array that the tests share, so their order in the file matters.
 */
import { expect, test, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import type { Page } from '@/platform/navigation'
import { pageKey, runHooks } from '@/platform/page'
import type { Reply } from '@/types/reply'
import { noteChange, noteWrite } from '@/utils/api/changes'
import { useAction } from './action'
import { useLatest } from './latest'
import { useLoaded, useRecord } from './loaded'
import { usePagedList } from './paged-list'

/**
 * Never emptied: the first test that reads it needs it empty, the later ones count from the length
 * they find.
 */
const toasts: string[] = []
// Vitest lifts this call above the imports. The factory may still name `toasts`, since the array
// is touched only when a toast is shown.
vi.mock('@/utils/ui', () => ({
  ui: { showToast: (text: string) => toasts.push(text), showLoading() {}, hideLoading() {} },
}))

/** Calls that the test answers by hand, in any order. */
function answeredLater<T>() {
  const waiting: { resolve: (value: T) => void; reject: (cause: unknown) => void }[] = []
  // The executor runs at once, so a call stands in `waiting` as soon as it is made, and its index
  // is the order of the calls.
  return { waiting, call: () => new Promise<T>((resolve, reject) => { waiting.push({ resolve, reject }) }) }
}

test('only the newest load counts, and none after its page has closed', async () => {
  const { waiting, call } = answeredLater<string>()
  const taken: string[] = []
  const scope = effectScope()
  const { run } = scope.run(() => useLatest(call, result => taken.push(result)))!
  const runs = [run(), run()]
  waiting[1].resolve('new')
  waiting[0].resolve('old')
  await Promise.all(runs)
  const late = run()
  // Stopping the scope cancels: the third run holds number 3, the counter goes to 4, and 'late' no
  // longer matches.
  scope.stop()
  waiting[2].resolve('late')
  await late
  expect(taken).toEqual(['new'])
})

test('a list drops replies to an earlier choice and moves on only with a page that arrived', async () => {
  const { waiting, call } = answeredLater<Reply<number[]>>()
  const asked: number[] = []
  const list = effectScope().run(() => usePagedList({ pageSize: 2, load: page => { asked.push(page); return call() } }))!

  const first = [list.reload(), list.restart()]
  // Index 1 is the restart, answered first; the rows 8 and 9 of the overtaken reload must not
  // replace 1 and 2.
  waiting[1].resolve({ status: 1, data: [1, 2] })
  waiting[0].resolve({ status: 1, data: [8, 9] })
  await Promise.all(first)
  expect(list.rows).toEqual([1, 2])

  const failing = list.more()
  waiting[2].resolve({ status: 0, msg: '忙' })
  await failing
  expect(list).toMatchObject({ rows: [1, 2], error: '忙', finished: false })

  const again = list.retry()
  // Asked while the retry is under way, this must send nothing: `asked` gains a single 2.
  void list.more()
  // One row where two fit makes this the last page.
  waiting[3].resolve({ status: 1, data: [3] })
  await again
  expect(list).toMatchObject({ rows: [1, 2, 3], error: '', finished: true })
  expect(asked).toEqual([1, 1, 2, 2])

  const another = list.restart()
  waiting[4].reject('网络错误')
  await another
  // A failed restart leaves the list at its beginning, so the retry asks for page 1, not page 3.
  void list.retry()
  expect(asked).toEqual([1, 1, 2, 2, 1, 1])
})

test('a list ends with a full page when the reply has counted the rows', async () => {
  // Both pages are full, so their length can't show the end; only the total can: 2 rows of 4 go
  // on, 4 of 4 are finished.
  const load = (page: number) => Promise.resolve({ status: 1, data: { list: [page, page], total: 4 } })
  const list = effectScope().run(() => usePagedList({ pageSize: 2, load, read: String }))!
  await list.reload()
  expect(list).toMatchObject({ rows: ['1', '1'], finished: false })
  await list.more()
  expect(list).toMatchObject({ rows: ['1', '1', '2', '2'], finished: true })
})

test('an action runs once at a time, and a refusal is told and never taken for success', async () => {
  const { waiting, call } = answeredLater<Reply>()
  const onSuccess = vi.fn()
  const { run, busy } = effectScope().run(() => useAction({ run: call, success: '已保存', onSuccess }))!

  const [tap, impatientTap] = [run(), run()]
  expect(await impatientTap).toBe(false)
  waiting[0].resolve({ status: 0, message: '余额不足' })
  expect(await tap).toBe(false)
  expect(onSuccess).not.toHaveBeenCalled()

  const second = run()
  waiting[1].resolve({ status: 1 })
  expect(await second).toBe(true)
  // Two calls for three runs: the impatient tap never reached the backend.
  expect([toasts, waiting.length, busy.value]).toEqual([['余额不足', '已保存'], 2, false])

  // Told as a failure, a done payment would be made again.
  onSuccess.mockRejectedValue(new Error('the list did not reload'))
  const third = run()
  waiting[2].resolve({ status: 1 })
  await expect(third).rejects.toThrow()
  expect(toasts.slice(2)).toEqual(['已保存'])
})

test('where no answer came, the page says so in its own words', async () => {
  const before = toasts.length
  // Without `lost` the advice to check the network is added to `failure`; with it, `lost` is said
  // alone.
  for (const words of [{ failure: '保存失败' }, { failure: '登录失败', lost: '网络异常' }]) {
    await effectScope().run(() => useAction({ run: () => Promise.reject('网络错误'), ...words }))!.run()
  }
  expect(toasts.slice(before)).toEqual(['保存失败，请检查网络', '网络异常'])
})

test('a list that is read again keeps as many pages as it showed, and moves on from there', async () => {
  let rows = [1, 2, 3, 4, 5, 6]
  let fails = false
  const load = (page: number) => fails ? Promise.reject('断网') : Promise.resolve({ status: 1, data: rows.slice(page * 2 - 2, page * 2) })
  const list = effectScope().run(() => usePagedList({ pageSize: 2, load }))!
  await list.reload()
  await list.more()
  fails = true
  await list.refresh()
  expect(list).toMatchObject({ rows: [1, 2, 3, 4], error: '断网' })
  fails = false
  // Row 2 has gone and row 0 is new. The retry must read both shown pages, [0, 1] and [3, 4], so
  // that page 3 then brings 5 and 6 with no row doubled or skipped.
  rows = [0, 1, 3, 4, 5, 6]
  await list.retry()
  expect(list.rows).toEqual([0, 1, 3, 4])
  await list.more()
  expect(list.rows).toEqual(rows)
})

/** What a page sets up, which can then be shown again. */
function onPage<T>(setUp: () => T) {
  const page = { hooks: {} } as Page
  const app = createApp({})
  app.provide(pageKey, page)
  // `runWithContext` lets `inject` find the page outside a component, and the scope takes the
  // disposers.
  return { page, ...app.runWithContext(() => effectScope().run(() => ({ made: setUp() })))! }
}
const comeBack = async (page: Page) => {
  runHooks(page, 'show')
  // A timer fires after the promise callbacks already queued, so pages loaded one after another
  // have arrived by then.
  await new Promise(resolve => setTimeout(resolve))
}

test('a page that comes back loads again after a change, also one that is still on its way; otherwise only what is fresh', async () => {
  const asked: string[] = []
  const load = (name: string) => (page = 0) => {
    asked.push(name + page)
    return Promise.resolve({ status: 1, data: [page] })
  }
  // The 'unwanted' list is never loaded by hand, so no return may load it. The plain record asks
  // during set-up, the fresh one waits for the show hook.
  const { page, made: [list] } = onPage(() => [
    usePagedList({ pageSize: 1, load: load('list') }), usePagedList({ load: load('unwanted') }), useLoaded({ load: load('record') }), useLoaded({ load: load('fresh'), fresh: true }),
  ] as const)
  await list.reload()
  await list.more()
  await comeBack(page)
  expect(asked.splice(0)).toEqual(['record0', 'list1', 'list2', 'fresh0'])

  noteChange()
  await comeBack(page)
  expect(asked.splice(0).toSorted()).toEqual(['fresh0', 'list1', 'list2', 'record0'])

  const { waiting, call } = answeredLater<Reply>()
  void noteWrite('/api/ugc/like', call())
  await comeBack(page)
  // The write is unanswered, so only what is fresh loads now; the others follow when it settles,
  // without another show.
  expect(asked.splice(0)).toEqual(['fresh0'])
  waiting[0].resolve({})
  await new Promise(resolve => setTimeout(resolve))
  expect(asked.toSorted()).toEqual(['fresh0', 'list1', 'list2', 'record0'])
})

test('an answer that a change has overtaken is asked for again, once', async () => {
  let stored = 'on sale'
  const { waiting, call } = answeredLater<void>()
  const load = () => {
    // Read when asked, not when answered: both first answers carry 'on sale' although the write
    // comes before them.
    const read = stored
    return call().then(() => ({ status: 1, data: [read] }))
  }
  const { made: [list, { record }] } = onPage(() => [usePagedList({ load }), useLoaded({ load })] as const)
  void list.reload()
  await noteWrite('/api/ai-product/toggle-status', Promise.resolve(stored = 'off sale'))
  while (waiting.length) {
    for (const { resolve } of waiting.splice(0)) resolve()
    // Comes before the callbacks of the answers just resolved, so each round is overtaken again.
    // If every overtaken answer were asked for anew, `waiting` would never run empty and the loop
    // never end.
    noteChange()
    await new Promise(resolve => setTimeout(resolve))
  }
  expect([list.rows, record.value]).toEqual([['off sale'], ['off sale']])
})

test('a form sends what was typed, over the record as another phone has left it', async () => {
  let stored = { price: '15', stock: '80', onSale: true }
  const { made: { record, latest, reload } } = onPage(() => useLoaded({ load: () => Promise.resolve({ status: 1, data: { ...stored } }), form: true }))
  await reload()
  record.value!.price = '18'
  stored = { price: '21', stock: '3', onSale: false }
  // The price was 15 and now reads 18, so it counts as typed and beats 21; stock and sale were
  // left alone and take the new values.
  expect(await latest()).toEqual({ price: '18', stock: '3', onSale: false })
})

test('only the backend says that a record is gone, not a server in between that answers for it', async () => {
  // In turn: no keys at all, a refusal with its reason, and a refusal without one, which alone
  // gets the `missing` text.
  const answers: Reply[] = [{}, { status: 0, msg: '商品已下架' }, { status: 0 }]
  const { made: { failure, open } } = onPage(() => useRecord({ load: () => Promise.resolve(answers.shift()!), missing: '商品不存在' }))
  for (const told of ['加载失败', '商品已下架', '商品不存在']) {
    await open(1)
    expect(failure.value).toBe(told)
  }
})

test('who has left the page hears no more of what they began there, and is led nowhere', async () => {
  const { waiting, call } = answeredLater<Reply>()
  const onSuccess = vi.fn()
  const { made: { run } } = onPage(() => useAction({ run: call, success: '已预约', leaveAfter: 0, onSuccess }))
  const before = toasts.length
  for (const reply of [{ status: 1 }, { status: 0, msg: '已满' }]) {
    const running = run()
    // The run must still settle, for a success and a refusal alike, though neither is told.
    waiting.pop()!.resolve(reply)
    await running
  }
  expect([toasts.length, onSuccess.mock.calls.length]).toEqual([before, 0])
})
