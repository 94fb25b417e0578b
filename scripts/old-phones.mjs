/** Runs the journeys in the oldest Chromium that the app works in: WeChat brings it on some Android phones. For Linux on x64. */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { mustRun, tool } from './setup.mjs'
import { installPackages } from './versions.mjs'

const PACKAGE = '@sparticuz/chromium@107'

installPackages()
const folder = resolve('node_modules/.cache/chromium-107')
const command = `${folder}/start`
if (!existsSync(command)) {
  mkdirSync(folder, { recursive: true })
  mustRun('npm', ['install', '--prefix', folder, '--no-save', '--ignore-scripts', '--no-audit', '--no-fund', '--loglevel', 'error', PACKAGE])
  writeFileSync(`${folder}/chromium`, brotliDecompressSync(readFileSync(`${folder}/node_modules/@sparticuz/chromium/bin/chromium.br`)), { mode: 0o755 })
  // It was built for machines without a screen, and wants to be told so.
  writeFileSync(command, `#!/bin/sh\nexec '${folder}/chromium' --no-sandbox --no-zygote --headless --disable-gpu "$@"\n`, { mode: 0o755 })
}
mustRun(tool('vite'), ['build', '--logLevel', 'warn'])
mustRun(tool('playwright'), ['test', ...process.argv.slice(2)], { env: { ...process.env, CHROMIUM: command } })
