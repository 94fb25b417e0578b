/** What the commands share: they work on a new machine, where only Node stands ready. */
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statfsSync, statSync, utimesSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { townFolder } from './town-folder.mjs'

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', ...options })
  return status === 0
}

export function mustRun(command, args, options) {
  if (!run(command, args, options)) process.exit(1)
}

/** While others run beside it. */
async function runBeside(command, args) {
  const [code] = await once(spawn(command, args, { stdio: 'inherit' }), 'exit')
  return code === 0
}

export async function mustRunBeside(command, args) {
  if (!await runBeside(command, args)) process.exit(1)
}

/** A tool of the project, by the name of its command. */
export const tool = name => join('node_modules', '.bin', name)

/** A module of the backend, within this process: whoever ends the command ends it. */
export async function load(module) {
  const { register } = await import('tsx/esm/api')
  register()
  return import(new URL(`../server/${module}`, import.meta.url).href)
}

/** Has the running backend do something for its operator; nothing answers where this town has none. */
export async function tellTown(words) {
  const running = readRunning(townFolder())
  if (!running) return undefined
  const { url, key } = running
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${key}` }
  const reply = await fetch(`${url}/town`, { method: 'POST', headers, body: JSON.stringify(words) }).catch(() => undefined)
  // After a kill another town may listen there, which knows no such key, or another program, which knows no such path.
  return [200, 400, 500].includes(reply?.status) ? reply : undefined
}

function readRunning(folder) {
  try {
    return JSON.parse(readFileSync(`${folder}/running.json`, 'utf8'))
  } catch (error) {
    if (error.code === 'ENOENT') return undefined
    if (error.code !== 'EACCES') throw error
    console.error(`没有执行：这个用户不能读 ${folder} 里的城市。请以 root 执行，或者用城市自己的用户。`)
    process.exit(1)
  }
}

const DAY = 24 * 3600_000
const KEPT = 14 * DAY

/** On a full disk a build may never end. */
const ROOM_TO_BUILD = 50 * 1024 ** 2

/** Where that fails, people go on with the last one. */
export async function buildApp() {
  const coming = 'dist.coming'
  rmSync(coming, { recursive: true, force: true })
  const { bavail, bsize } = statfsSync('.')
  const isFull = bavail * bsize < ROOM_TO_BUILD
  if (!isFull && await runBeside(tool('vite'), ['build', '--logLevel', 'warn', '--outDir', coming])) return replaceBuild(coming)
  console.error(isFull ? '磁盘快满了，没有重新生成App：请删掉旧的备份（rm -r copies/备份的名称）和恢复前的城市（rm -r .data/before），再重启。' : '新的App没有生成，原因在上面。')
  if (!existsSync('dist/index.html')) process.exit(1)
  console.error('在那以前，App保持原来的样子。')
}

/** Phones that are open now go on with the former build, and fetch each page only when it is opened. */
export function replaceBuild(coming, app = 'dist') {
  const kept = `${app}-earlier/assets`
  mkdirSync(kept, { recursive: true })
  const now = new Date()
  for (const name of existsSync(`${app}/assets`) ? readdirSync(`${app}/assets`) : []) {
    renameSync(join(app, 'assets', name), join(kept, name))
    utimesSync(join(kept, name), now, now)
  }
  for (const name of readdirSync(kept)) if (now - statSync(join(kept, name)).mtimeMs > KEPT) rmSync(join(kept, name))
  rmSync(app, { recursive: true, force: true })
  renameSync(coming, app)
}

/** Without windows a page costs half: a full browser keeps a process for the bar of each. */
const shell = () => onPath('chromium-headless-shell', 'chrome-headless-shell')

/** The Chromium of a setting or on PATH. */
export const knownChromium = () => process.env.CHROMIUM || shell() || onPath('chromium', 'chromium-browser', 'google-chrome', 'chrome')

/** The path of a Chromium, which is fetched where there is none; undefined is the test tool's own. */
export async function findChromium() {
  if (knownChromium() || await ownStarts()) return knownChromium()
  console.log('There is no Chromium yet for the journeys: fetching the test tool\'s own.')
  quietly(tool('playwright'), 'install', '--only-shell', 'chromium')
  if (await ownStarts()) return undefined
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log('That doesn\'t work here: installing Debian\'s package chromium-headless-shell.')
    quietly('apt-get', 'update')
    quietly('apt-get', 'install', '-y', 'chromium-headless-shell')
    if (knownChromium()) return knownChromium()
  }
  console.error('The journeys need a Chromium: install one (on Debian `apt-get install chromium-headless-shell`), or name it in the setting CHROMIUM.')
  process.exit(1)
}

const quietly = (command, ...args) => run(command, args, { stdio: 'ignore' })

/** It may be missing, or lack a part of the system. */
async function ownStarts() {
  const { chromium } = await import('@playwright/test')
  return chromium.launch().then(browser => browser.close()).then(() => true, () => false)
}

function onPath(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(existsSync)
}

/** Starts commands side by side; when one ends, all do. */
export function runTogether(...commands) {
  const running = commands.map(([command, args, env]) => spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } }))
  const stop = () => running.forEach(child => child.kill())
  for (const child of running) child.on('exit', code => { stop(); process.exitCode ||= code ?? 0 })
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop)
}
