/** Builds the app and measures it in a real Chromium. */
import { findChromium, mustRun, tool } from './setup.mjs'
import { installPackages } from './versions.mjs'

installPackages()
const CHROMIUM = await findChromium()
mustRun(tool('vite'), ['build', '--logLevel', 'warn'])
mustRun(tool('vite'), ['build', '--logLevel', 'warn', '--config', 'bench/empty/vite.config.ts'])
mustRun(tool('tsx'), ['bench/run.ts'], { env: { ...process.env, ...CHROMIUM && { CHROMIUM } } })
