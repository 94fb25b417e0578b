/** Starts the backend with what its settings say. */
import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { startBackend } from './backend'

const dataFolder = process.env.DATA ?? '.data'
const backend = await startBackend({
  port: Number(process.env.PORT ?? 8090),
  secret: process.env.TOKEN_SECRET ?? ownSecret(),
  dataFolder,
  appFolder: existsSync('dist') ? 'dist' : undefined,
  settings: process.env.HEARD ? { heard: process.env.HEARD } : {},
})
console.log(`Vorlane: ${backend.url}`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void backend.close().then(() => process.exit(0)))
}

/** Made at the first start, so that logins outlast a restart. */
function ownSecret(): string {
  const file = `${dataFolder}/token-secret`
  if (!existsSync(file)) {
    mkdirSync(dataFolder, { recursive: true })
    writeFileSync(file, randomBytes(32).toString('hex'), { mode: 0o600 })
  }
  return readFileSync(file, 'utf8')
}
