/** Answers one call: it is one transaction, so a refusal leaves nothing behind and a success is kept. */
import { lt } from 'drizzle-orm'
import type { Context } from 'hono'
import { routePath } from 'hono/route'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { Flat, type Route, Waiting } from './area'
import { type Backend, Call, Errand, givenToken, Refusal } from './call'
import { logFault } from './faults'
import { readFields } from './fields'
import type { Store } from './store'
import { answers } from './store/tables'
import { clockOf, DAY } from './town-time'
import { ownTurn } from './turns'

export function answer(route: Route, call: Call): Promise<Response> {
  const { context, backend } = call
  const { req } = context
  const asked = async (body?: Buffer<ArrayBuffer>) => handled(route, call.with(await readFields(context, body)))
  const { body } = route.method === 'GET' ? {} : req.raw
  return body ? backend.bodies.holding(body, Number(req.header('Content-Length') ?? 0), whole => {
    // A signature is about the body as it came.
    Object.assign(req.bodyCache, { arrayBuffer: Promise.resolve(whole) })
    return asked(whole)
  }) : asked()
}

async function handled({ method, handle, isSecret }: Route, call: Call): Promise<Response> {
  const { context, backend: { store } } = call
  const intent = method !== 'GET' && !isSecret ? intentOf(call) : undefined
  const before = intent && earlierReply(store, intent)
  if (before) return context.body(before, 200, { 'Content-Type': 'application/json' })

  let got: unknown
  if (handle instanceof Waiting) {
    got = await handle.wait(call)
    await ownTurn()
  }
  const reply = await withErrands(() => store.transaction(() => {
    // The same intent may have been met while this one waited.
    const meanwhile = intent && earlierReply(store, intent)
    if (meanwhile) return meanwhile
    const result = handle instanceof Waiting ? handle.handle(call, got as never) : handle(call)
    if (result instanceof Promise) throw new Error('A handler can’t wait: what stands after an await can’t be taken back.')
    if (result instanceof Response) return result
    const reply = JSON.stringify(success(result))
    // What only reads, such as a list that is asked for by POST, is read again.
    if (intent && store.hasChanges && call.isAnswerKept) keepReply(store, intent, reply)
    return reply
  }))
  return reply instanceof Response ? reply : context.body(reply, 200, { 'Content-Type': 'application/json' })
}

async function withErrands<Result>(work: () => Result): Promise<Result> {
  for (;;) {
    try {
      return work()
    } catch (error) {
      if (!(error instanceof Errand)) throw error
      await error.run()
      await ownTurn()
    }
  }
}

function success(result: unknown) {
  const done = { status: 1, code: 0, msg: '操作成功', message: '操作成功' }
  return result instanceof Flat ? { ...done, ...result.fields } : { ...done, data: result ?? null }
}

/** Whatever went wrong, the phone hears of it. */
export function failed(error: Error, { tokens }: Backend, context: Context): Response {
  const token = givenToken(context)
  if (error instanceof Refusal) return refusal(context, error.code === 401 && tokens.isOver(token) ? endsLogin(error) : error)
  logFault(`${context.req.method} ${routePath(context)}:`, error)
  return refusal(context, new Refusal('服务器开小差了，请稍后再试', 500), 500)
}

/** The phone ends this login. One that is only of another kind than the call needs goes on. */
const endsLogin = ({ message, code, fields }: Refusal) => new Refusal(message, code, { ...fields, login_over: true })

export function refusal(context: Context, { message, code, fields }: Refusal, httpStatus: ContentfulStatusCode = 200) {
  return context.json({ status: 0, code, msg: message, message, ...fields }, httpStatus)
}

interface Intent { caller: string; intent: string }

const KEPT = 2 * DAY

const intentOf = ({ intent, context: { req } }: Call): Intent | undefined =>
  intent && { caller: intent.caller, intent: `${intent.name} ${req.method} ${req.path}` }

/** The same answer again, with word that it is no news. */
function earlierReply(store: Store, intent: Intent): string | undefined {
  const before = store.first(answers, { ...intent })
  if (!before) return undefined
  const msg = `${clockOf(before.at)}已经办好，没有重复办理`
  return JSON.stringify({ ...JSON.parse(before.reply), repeated: true, msg, message: msg })
}

function keepReply(store: Store, intent: Intent, reply: string) {
  store.remove(answers, lt(answers.at, new Date(Date.now() - KEPT).toISOString()))
  store.add(answers, { ...intent, reply })
}
