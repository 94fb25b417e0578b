/** The local backend: one port for the app's files, its API, its pictures and its sockets. */
import { existsSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { type Context, Hono } from 'hono'
import { bearerAuth } from 'hono/bearer-auth'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { Conversations } from '../assistants/assistant/conversations'
import { readTown } from '../assistants/assistant/find/read-town'
import { shopSigns } from '../catalog/shops/sample'
import { answer, failed, refusal } from '../core/answer'
import type { Area, Route } from '../core/area'
import { Bodies } from '../core/bodies'
import { type Backend, Call, givenToken, Refusal, type Settings } from '../core/call'
import { beginCommand } from '../core/commands'
import { isDiskFull, logFault } from '../core/faults'
import { Limits } from '../core/limits'
import { HOST, taking } from '../core/port'
import { thisMachine } from '../core/settings'
import { Sockets } from '../core/sockets'
import type { Store } from '../core/store'
import { holdFolder } from '../core/store/database'
import { Locker } from '../core/store/locker'
import { inLineOf } from '../core/turns'
import { Guesses } from '../identity/accounts/guesses'
import { opensNumbers, secretIn } from '../identity/accounts/secret'
import { Tokens } from '../identity/accounts/tokens'
import { drawPicture } from '../tools/pictures'
import { drawQrCode } from '../tools/pictures/qr-code'
import { serveSpeech } from '../tools/speech'
import { Uploads } from '../tools/uploads/files'
import { checkRecords, checkRestore } from './backups'
import { areas, commands } from './folders'
import { takeAlong } from './guests'
import { answerMeanwhile } from './meanwhile'
import { letTimePass } from './passing-time'
import { openTown } from './town'
import '../core/town-time'

interface BackendOptions {
  port: number
  /** By default only this machine reaches it. */
  host?: string
  /** Signs the login tokens, and locks identity and bank numbers; the folder keeps one where none is given. */
  secret?: string
  /** Where the town and its files are kept; without it they end with the process. */
  dataFolder?: string
  /** False for a new town without the sample's people, shops and passwords. */
  sample?: boolean
  /** The built app; what `npm start` has kept of earlier builds lies beside it. */
  appFolder?: string
  /** Whoever knows it may run the town's commands; without a key nobody may. */
  commandKey?: string
  settings?: Partial<Settings>
  /** What else takes a while, once the town is open and before it answers. */
  prepare?: (store: Store) => void
}

export interface RunningBackend extends Backend { url: string; close: () => Promise<void> }

/** Where the backend answers calls; the proxy of `npm run dev` knows them too. */
const callPaths = ['/api', '/job', '/coupon', '/media', '/v1']
const callHeaders = ['Content-Type', 'token', 'x-staff-token', 'Authorization', 'Idempotency-Key', 'Personalized']

/** Longer than any proxy keeps a silent connection (Caddy two minutes): what it sends into one that ends just then is lost. */
const SILENCE = 180_000
/** No phone waits as long for what it sends; what never comes would keep others from sending. */
const LONGEST_REQUEST = 60_000

const defaults: Settings = { guestQuestions: 10, answerPace: 30, proxies: thisMachine }

export async function startBackend(options: BackendOptions): Promise<RunningBackend> {
  const { dataFolder, port, host = HOST } = options
  // Both are taken before the town is opened: who comes second changes nothing of it.
  const letGo = dataFolder ? holdFolder(dataFolder) : () => {}
  if (dataFolder) {
    checkRestore(dataFolder)
    checkRecords(dataFolder)
  }
  const freePort = await taking(port, answerMeanwhile({ port, host, callPaths, callHeaders }))
  const secret = options.secret ?? secretIn(dataFolder)
  if (dataFolder && !opensNumbers(dataFolder, secret)) {
    console.warn('身份证号和银行卡号是用另一个密钥锁上的：把它写进设置 TOKEN_SECRET 以前，这些号码是空的。')
  }
  const store = openTown(dataFolder, options.sample)
  const tokens = new Tokens(secret, store)
  const backend: Backend = {
    store,
    tokens,
    sockets: new Sockets(store, tokens),
    uploads: new Uploads(dataFolder && `${dataFolder}/uploads`),
    documents: new Uploads(dataFolder && `${dataFolder}/documents`),
    locker: new Locker(secret),
    limits: new Limits(),
    bodies: new Bodies(),
    conversations: new Conversations(),
    guesses: new Guesses(),
    commands,
    takeAlong,
    settings: { ...defaults, ...options.settings },
  }
  serveSpeech(backend)
  const stopTime = letTimePass(backend)
  // Otherwise the first who asks the assistant would hold everybody up while it reads the town.
  readTown(store)
  options.prepare?.(store)

  const app = createApp(backend, areas, options.appFolder)
  if (options.commandKey) app.post('/town', bearerAuth({ token: options.commandKey }), context => answerCommand(backend, context))
  await freePort()
  const server = await taking(port, listen(app.fetch, port, host))
  server.on('upgrade', (request, connection, head) => backend.sockets.upgrade(request, connection, head))
  return {
    ...backend,
    url: urlOf(server.address() as AddressInfo),
    async close() {
      stopTime()
      backend.sockets.close()
      await new Promise(resolve => {
        server.close(resolve)
        if ('closeAllConnections' in server) server.closeAllConnections()
      })
      store.close()
      letGo()
    },
  }
}

export function createApp(backend: Backend, areas: Area[], appFolder?: string): Hono {
  const app = new Hono()
  app.onError((error, context) => failed(error, backend, context))
  // It stands before everything else: whatever somebody asks for a thousand times, they wait for it alone.
  app.use((context, next) => {
    const call = new Call(backend, context, {}, backend.tokens.read(givenToken(context)))
    context.set('call', call)
    return inLineOf(call.sender, next)
  })
  app.use(compress())
  for (const path of callPaths) {
    app.use(`${path}/*`, cors({ origin: '*', allowHeaders: callHeaders }))
  }

  // Fixed paths come before those with a placeholder, whatever the order of the areas.
  for (const route of routesOf(areas).sort((a, b) => placeholders(a) - placeholders(b))) {
    app.on(route.method, route.path, context => answer(route, context.get('call')))
  }

  app.get('/media/town/:name', context => {
    const picture = drawPicture(context.req.param('name'), shopSigns)
    return picture ? context.body(picture, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' }) : context.notFound()
  })
  app.get('/media/qr.svg', context => {
    const code = drawQrCode(context.req.query('text') ?? '')
    return code ? context.body(code, 200, { 'Content-Type': 'image/svg+xml' }) : context.notFound()
  })
  app.get('/media/uploads/:name', async context => {
    const file = await backend.uploads.stream(context.req.param('name'))
    return file ? context.body(file.body, 200, { 'Content-Type': file.type, 'Cache-Control': 'max-age=86400' }) : context.notFound()
  })

  if (appFolder) {
    for (const [path, lifetime] of [['/assets/*', 'max-age=31536000, immutable'], ['/static/*', 'max-age=86400']]) {
      app.use(path, async (context, next) => {
        await next()
        if (context.res.ok) context.res.headers.set('Cache-Control', lifetime)
      })
    }
    // Phones that were open at the last updates still ask for what their build had.
    for (const root of [appFolder, `${appFolder}-earlier`].filter(existsSync)) app.use(serveStatic({ root, precompressed: true }))
  }
  app.notFound(context => refusal(context, new Refusal('接口不存在', 404), 404))
  return app
}

/** Where this machine reaches it. */
const urlOf = ({ address, family, port }: AddressInfo) =>
  `http://${['0.0.0.0', '::'].includes(address) ? '127.0.0.1' : family === 'IPv6' ? `[${address}]` : address}:${port}`

const placeholders = ({ path }: Route) => path.split(':').length

/** Two answers to one path would hide each other. */
function routesOf(areas: Area[]): Route[] {
  const known = new Map<string, string>()
  for (const { folder = 'an area', routes } of areas) {
    for (const { method, path } of routes) {
      const asked = `${method} ${path.replace(/:\w+/g, ':')}`
      if (known.has(asked)) throw new Error(`${method} ${path} is answered twice: by ${known.get(asked)} and by ${folder}.`)
      known.set(asked, folder)
    }
  }
  return areas.flatMap(({ routes }) => routes)
}

async function answerCommand(backend: Backend, context: Context): Promise<Response> {
  const words = await context.req.json<string[]>()
  try {
    return context.text(await beginCommand(backend, words))
  } catch (error) {
    if (error instanceof Refusal) return context.text(error.message, 400)
    logFault(`The command "${words[0]}":`, error)
    return context.text(isDiskFull(error) ? '磁盘满了，谁都存不了东西。请先删掉不用的文件，例如旧的备份。' : `程序出错了，不是您写错了。请把日志里的原因发给懂程序的人：journalctl -u vorlane -n 50 --no-pager`, 500)
  }
}

function listen(fetch: Hono['fetch'], port: number, hostname: string): Promise<ServerType> {
  return new Promise((resolve, reject) => {
    const server = serve({ fetch, port, hostname, serverOptions: { keepAliveTimeout: SILENCE, requestTimeout: LONGEST_REQUEST } }, () => resolve(server))
    server.on('error', reject)
  })
}
