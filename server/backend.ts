/** The local backend: one port for the app's files, its API, its pictures and its sockets. */
import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type Context } from 'hono'
import { bearerAuth } from 'hono/bearer-auth'
import { bodyLimit } from 'hono/body-limit'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import type { AddressInfo } from 'node:net'
import type { Area, Route } from './area'
import { Flat } from './area'
import { areas } from './areas'
import { Conversations } from './assistant/conversations'
import { Call, Refusal, type Backend, type Fields, type Settings } from './call'
import { runCommand } from './commands'
import { drawPicture } from './pictures'
import { drawQrCode } from './pictures/qr-code'
import { sampleTown } from './seed'
import { Sockets } from './sockets'
import { serveSpeech } from './speech'
import { Store } from './store'
import { Tokens } from './tokens'
import { Uploads } from './uploads'

export interface BackendOptions {
  port: number
  /** By default only this machine reaches it. */
  host?: string
  /** Signs the login tokens. */
  secret: string
  /** Where the town and its files are kept; without it they end with the process. */
  dataFolder?: string
  /** The built app. */
  appFolder?: string
  /** Whoever knows it may run the town's commands; without a key nobody may. */
  commandKey?: string
  settings?: Partial<Settings>
}

export interface RunningBackend extends Backend { url: string; close: () => Promise<void> }

const BIGGEST_BODY = 20 * 1024 * 1024
const defaults: Settings = { heard: '附近有什么好吃的', guestQuestions: 10, answerPace: 30 }

export async function startBackend(options: BackendOptions): Promise<RunningBackend> {
  const { dataFolder } = options
  const store = await Store.open(sampleTown, dataFolder && `${dataFolder}/town.json`)
  const tokens = new Tokens(options.secret)
  const backend: Backend = {
    store,
    tokens,
    sockets: new Sockets(store, tokens),
    uploads: new Uploads(dataFolder && `${dataFolder}/uploads`),
    conversations: new Conversations(),
    settings: { ...defaults, ...options.settings },
  }
  serveSpeech(backend)

  const app = createApp(backend, areas, options.appFolder)
  if (options.commandKey) app.post('/town', bearerAuth({ token: options.commandKey }), context => answerCommand(backend, context))
  const server = await listen(app, options)
  server.on('upgrade', (request, connection, head) => backend.sockets.upgrade(request, connection, head))
  const { port } = server.address() as AddressInfo
  return {
    ...backend,
    url: `http://127.0.0.1:${port}`,
    async close() {
      backend.sockets.close()
      await store.saveNow()
      await new Promise(resolve => {
        server.close(resolve)
        if ('closeAllConnections' in server) server.closeAllConnections()
      })
    },
  }
}

export function createApp(backend: Backend, areas: Area[], appFolder?: string): Hono {
  const app = new Hono()
  app.use(compress())
  for (const path of ['/api/*', '/job/*', '/media/*']) {
    app.use(path, cors({ origin: '*', allowHeaders: ['Content-Type', 'token', 'x-staff-token', 'Authorization'] }))
  }
  app.use(bodyLimit({ maxSize: BIGGEST_BODY, onError: context => refusal(context, new Refusal('内容过大', 413)) }))

  // Fixed paths come before those with a placeholder, whatever the order of the areas.
  const routes = areas.flatMap(area => area.routes).sort((a, b) => Number(a.path.includes(':')) - Number(b.path.includes(':')))
  for (const route of routes) app.on(route.method, route.path, context => answer(backend, route, context))

  app.get('/media/town/:name', context => {
    const picture = drawPicture(context.req.param('name'))
    return picture ? context.body(picture, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' }) : context.notFound()
  })
  app.get('/media/qr.svg', context => {
    const code = drawQrCode(context.req.query('text') ?? '')
    return code ? context.body(code, 200, { 'Content-Type': 'image/svg+xml' }) : context.notFound()
  })
  app.get('/media/uploads/:name', async context => {
    const file = await backend.uploads.read(context.req.param('name'))
    return file ? context.body(file.body, 200, { 'Content-Type': file.type, 'Cache-Control': 'max-age=86400' }) : context.notFound()
  })

  if (appFolder) {
    for (const [path, lifetime] of [['/assets/*', 'max-age=31536000, immutable'], ['/static/*', 'max-age=86400']]) {
      app.use(path, async (context, next) => {
        await next()
        if (context.res.ok) context.res.headers.set('Cache-Control', lifetime)
      })
    }
    app.use(serveStatic({ root: appFolder }))
  }
  app.notFound(context => refusal(context, new Refusal('接口不存在', 404), 404))
  return app
}

async function answer(backend: Backend, route: Route, context: Context): Promise<Response> {
  try {
    const fields = await readFields(context)
    const call = new Call(backend, context, fields, backend.tokens.read(givenToken(context)))
    const result = await route.handle(call)
    if (route.method !== 'GET') backend.store.save()
    if (result instanceof Response) return result
    const success = { status: 1, code: 0, msg: '操作成功', message: '操作成功' }
    return context.json(result instanceof Flat ? { ...success, ...result.fields } : { ...success, data: result ?? null })
  } catch (error) {
    if (error instanceof Refusal) return refusal(context, error)
    console.error(`${route.method} ${route.path}:`, error)
    return refusal(context, new Refusal('服务器开小差了，请稍后再试', 500), 500)
  }
}

async function answerCommand(backend: Backend, context: Context): Promise<Response> {
  try {
    return context.text(runCommand(backend, await context.req.json<string[]>()))
  } catch (error) {
    if (error instanceof Refusal) return context.text(error.message, 400)
    throw error
  }
}

function refusal(context: Context, { message, code }: Refusal, httpStatus: 200 | 404 | 500 = 200) {
  return context.json({ status: 0, code, msg: message, message }, httpStatus)
}

function givenToken({ req }: Context): string | undefined {
  return req.header('token') || req.header('x-staff-token') || req.header('Authorization')?.replace(/^Bearer /, '') || undefined
}

/** Query and body together, whatever form the body has. A key that comes twice counts once. */
async function readFields({ req }: Context): Promise<Fields> {
  const query = req.query()
  const type = req.header('Content-Type') ?? ''
  if (req.method === 'GET') return query
  if (type.includes('form')) return { ...query, ...await req.parseBody().catch(() => { throw new Refusal('表单格式有误', 400) }) }
  const text = await req.text()
  if (!text) return query
  try {
    const body: unknown = JSON.parse(text)
    if (body && typeof body === 'object' && !Array.isArray(body)) return { ...query, ...body }
  } catch {
    // Told below, as any other text that isn't a record.
  }
  throw new Refusal('请求格式有误', 400)
}

function listen(app: Hono, { port, host = '127.0.0.1' }: BackendOptions): Promise<ServerType> {
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: app.fetch, port, hostname: host }, () => resolve(server))
    server.on('error', reject)
  })
}
