/** Starts the backend with what its settings say. */
import { randomBytes } from 'node:crypto'
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { secretIn } from './accounts/secret'
import { startBackend } from './backend'
import { MissingStep } from './store/schema'

const dataFolder = process.env.DATA ?? '.data'
const appFolder = process.env.APP_FOLDER ?? 'dist'
const servesApp = existsSync(appFolder)
const port = Number(process.env.PORT ?? 8090)
const commandKey = randomBytes(32).toString('hex')
const backend = await startBackend({
  port,
  host: process.env.HOST,
  secret: process.env.TOKEN_SECRET || secretIn(dataFolder),
  dataFolder,
  appFolder: servesApp ? appFolder : undefined,
  commandKey,
  settings: {
    ...process.env.HEARD && { heard: process.env.HEARD },
    ...process.env.PROXIES && { proxies: process.env.PROXIES.split(',').map(address => address.trim()) },
  },
}).catch(error => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${port} is taken. Stop what uses it, or set PORT to another one.` : error instanceof MissingStep ? error.message : error)
  process.exit(1)
})
console.log(`${servesApp ? 'Vorlane' : 'Backend'}: ${backend.url}`)

// `npm run town` finds the backend by this file, which only its own user can read.
const running = `${dataFolder}/running.json`
writeFileSync(running, JSON.stringify({ url: backend.url, key: commandKey }), { mode: 0o600 })

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    rmSync(running, { force: true })
    void backend.close().then(() => process.exit(0))
  })
}
