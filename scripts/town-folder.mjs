/** Where the town lies on this machine, and whose it is: the same for its service and for every command, whoever gives it. */
import { spawnSync } from 'node:child_process'
import { chmodSync, existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { parseEnv } from 'node:util'

const SETTINGS = '.env'

/** What the service and the commands share; what one of them is given itself counts more. */
export function loadSettings() {
  if (!existsSync(SETTINGS)) return
  if (isRoot()) give(ownerOf('.'), SETTINGS)
  const text = readSettings()
  refuseBrokenLine(text)
  for (const [name, value] of Object.entries(parseEnv(text))) process.env[name] ??= value
}

function readSettings() {
  try {
    // Keys stand in it.
    if (statSync(SETTINGS).mode & 0o077) chmodSync(SETTINGS, 0o600)
    // Windows begins a text with a sign that nobody sees.
    return readFileSync(SETTINGS, 'utf8').replace(/^\uFEFF/, '')
  } catch (error) {
    end(`没有执行：这个用户不能读设置（${error.code}）。请以 root 执行：chown ${nameOf(ownerOf('.').uid)} ${resolve(SETTINGS)}`)
  }
}

/** A line without "=", or with that of a Chinese keyboard, takes the next one into its name: without its DATA another town would be opened. */
function refuseBrokenLine(text) {
  const name = Object.keys(parseEnv(`${text}\nEND=`)).find(name => !/^[\w.-]+$/.test(name))
  // Without its words, which may be a key.
  if (name) end(`没有执行：${resolve(SETTINGS)} 第 ${text.slice(0, text.indexOf(name.split('\n')[0])).split('\n').length} 行写错了。名称后面要有英文的 =，说明前面加 #`)
}

export const townFolder = () => process.env.DATA || '.data'

const isRoot = () => process.getuid?.() === 0

/** Where there is no town yet, it will belong to whom the place belongs. */
const ownerOf = folder => existsSync(folder) ? statSync(folder) : ownerOf(dirname(resolve(folder)))

const nameOf = uid => spawnSync('id', ['-un', String(uid)], { encoding: 'utf8' }).stdout?.trim() || `#${uid}`

/** Never what a link in there leads to. */
const give = ({ uid, gid }, ...paths) => spawnSync('chown', ['-hR', `${uid}:${gid}`, ...paths.filter(existsSync)])

/** Root's files would be closed to the town: however the command ends, its owner gets what is named in the list by then. */
export function giveToOwner(paths) {
  const owner = ownerOf(townFolder())
  if (!isRoot() || !owner.uid) return
  process.on('exit', () => give(owner, ...paths))
  // Also where its operator doesn't wait for the end.
  for (const signal of ['SIGINT', 'SIGHUP', 'SIGTERM']) process.on(signal, () => process.exit(1))
}

/** Git refuses everybody else, root too, and what npm wrote there would be root's. */
export function becomeOwner() {
  const { uid } = ownerOf('.')
  const user = process.getuid?.() ?? uid
  if (user === uid) return
  if (user) end('请以 root 执行。没有重启，城市照常运行。')
  // npm names root's cache to whatever it runs, and others can't write there.
  const env = { ...process.env, npm_config_cache: undefined }
  process.exit(spawnSync('runuser', ['-u', nameOf(uid), '--', process.execPath, ...process.argv.slice(1)], { stdio: 'inherit', env }).status ?? 1)
}

/** A town that root has begun, or written into, doesn't open for its own user any more. */
export function refuseRoot() {
  const { uid } = ownerOf(townFolder())
  if (isRoot() && uid) end(`没有启动：${resolve(townFolder())} 里的城市属于用户 ${nameOf(uid)}，root 写的文件它用不了。请用 systemctl start vorlane 启动，没有装成服务时用 runuser -u ${nameOf(uid)} -- npm start`)
}

function end(why) {
  console.error(why)
  process.exit(1)
}
