/** The source and its packages, and how newer ones get here while the town goes on. Whoever is killed at that, the town can begin again at once, and the next one clears up. */
import { spawnSync } from 'node:child_process'
import { closeSync, cpSync, existsSync, mkdirSync, openSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const AGAIN = '原因在上面：等网络恢复，或者磁盘有了空间，再试一次。'

/** The open folder of the source, while this process changes what is in it. */
let held

/** One at a time. Every process that takes part holds the folder: the system lets go of it with the last of them, however they end. Where it has no `flock`, as on a Mac, nobody waits. */
export function alone(work) {
  held = openSync('.', 'r')
  const lock = (...how) => spawnSync('flock', [...how, '3'], { stdio: ['ignore', 'ignore', 'ignore', held] }).status
  if (lock('--nonblock') === 1) {
    console.log('另一个更新还没有结束，请等它完成。')
    lock()
  }
  work()
  closeSync(held)
  held = undefined
}

/** npm writes down at its end what it has installed. */
const LIST = 'node_modules/.package-lock.json'
/** Whether there are any, of whichever version. */
export const hasPackages = () => existsSync(LIST)

/** Those of the next version, once they are whole; and while they are being fetched. */
const [COMING, PART] = ['node_modules.coming', 'node_modules.part']
const remove = folder => rmSync(folder, { recursive: true, force: true })

/** Installs the packages when they are missing or no longer what the lock file says, whoever installed them. What is there stays until all the new ones are. */
export function installPackages() {
  const isDone = () => hasAll(readFileSync('package-lock.json'), LIST)
  const former = join(COMING, 'former')
  if (!isDone()) alone(() => {
    if (isDone()) return
    if (fetchPackages()) {
      if (existsSync('node_modules')) renameSync('node_modules', former)
      renameSync(join(COMING, 'node_modules'), 'node_modules')
      return remove(COMING)
    }
    if (!hasPackages()) process.exit(1)
    console.error('在那以前，先用原来的软件包。')
  })
  // It takes a while, and may have been interrupted.
  remove(former)
}

/** Lays the packages of a version beside those that the town runs on, for its next start; `read` gives that version's files. */
export function fetchPackages(read = file => readFileSync(file)) {
  const lock = read('package-lock.json')
  remove(PART)
  if (hasAll(lock, LIST) || hasAll(lock, join(COMING, LIST))) return true
  console.log('正在安装软件包，要几分钟。Installing the packages, some minutes.')
  mkdirSync(PART)
  // Whoever fetches them from elsewhere has written it there.
  cpSync('.npmrc', join(PART, '.npmrc'))
  writeFileSync(join(PART, 'package.json'), read('package.json'))
  writeFileSync(join(PART, 'package-lock.json'), lock)
  // npm's warnings speak to those who choose the packages.
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--no-update-notifier', '--loglevel', 'error', '--fetch-timeout', '60000', '--fetch-retry-maxtimeout', '10000'], { cwd: PART, stdio: ['ignore', 'inherit', 'inherit', held] })
  if (status !== 0) {
    remove(PART)
    console.error(`软件包没有装好，${AGAIN}`)
    return false
  }
  leaveOtherSystemsOut(PART)
  remove(COMING)
  renameSync(PART, COMING)
  return true
}

/** Optional ones are for other machines. The first in the lock file is the project itself. */
function hasAll(lock, list) {
  const found = existsSync(list) && JSON.parse(readFileSync(list)).packages
  return found && Object.entries(JSON.parse(lock).packages).every(([place, { version, optional }]) => !place || optional || found[place]?.version === version)
}

/** The reader of photos brings its library for every system: 250 MB that this one never loads. */
function leaveOtherSystemsOut(folder) {
  const libraries = join(folder, 'node_modules/onnxruntime-node/bin')
  const isOther = place => /(darwin|linux|win32).(arm64|x64)$/.test(place) && !place.endsWith(join(process.platform, process.arch))
  for (const place of readdirSync(libraries, { recursive: true }).filter(isOther)) rmSync(join(libraries, place), { recursive: true })
}

/** The version that comes, with what the operator has changed. While it stands, the source may be half of it. */
const NEXT = 'refs/update/next'
const CHANGED = 'changed.txt'

const ask = (words, env) => spawnSync('git', words, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'pipe', held], env: { ...process.env, ...env } })

export function git(words, env) {
  const { status, stdout, stderr } = ask(words, env)
  if (status === 0) return stdout.trim()
  console.error(`${stderr}更新没有完成，${AGAIN}`)
  process.exit(1)
}

const isHalf = () => ask(['rev-parse', '--verify', NEXT]).status === 0
/** Whoever pulls by hand may come to it: both versions stand in a file, with the signs between. */
const isInConflict = () => Boolean(ask(['ls-files', '--unmerged']).stdout)

/** Goes on where an update was killed. Git leaves its locks then, and refuses everything. */
export function settle() {
  for (const name of readdirSync('.git', { recursive: true })) if (name.endsWith('.lock')) rmSync(join('.git', name))
  if (!isHalf()) return
  git(['reset', '--quiet', '--hard', NEXT])
  // What the operator has changed is no part of the version.
  git(['reset', '--quiet', `${NEXT}^`])
  git(['update-ref', '-d', NEXT])
}

/** Brings a version into the source, with what the operator has changed there. They are merged before the source is touched; gives whether they fit. */
export function bring(version) {
  const own = isInConflict() ? 'stash@{0}' : git(['stash', 'create']) || 'HEAD'
  let [tree, ...files] = ask(['merge-tree', '--write-tree', '--name-only', '--no-messages', version, own]).stdout.trim().split('\n')
  if (files.length) {
    writeFileSync(CHANGED, `${git(['diff', `${version}...${own}`, '--', ...files])}\n`)
    const aside = { GIT_INDEX_FILE: '.git/next' }
    git(['read-tree', tree], aside)
    git(['restore', '--staged', '--source', version, '--', ...files], aside)
    tree = git(['write-tree'], aside)
    console.error(`您改过的文字和新版本有冲突，${files.join('、')} 现在和新版本一样。您改过的写在 ${CHANGED} 里（前面有 + 的），照着重新改一遍，再重启：systemctl restart vorlane`)
  }
  git(['update-ref', NEXT, git(['-c', 'user.name=update', '-c', 'user.email=update', 'commit-tree', tree, '-p', version, '-m', 'update'])])
  settle()
  return !files.length
}

/** For a start, which goes on whatever an update was doing. */
export function finishUpdate() {
  if (isHalf() || isInConflict()) alone(() => {
    settle()
    if (isInConflict()) bring('HEAD')
  })
}
