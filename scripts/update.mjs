/** Brings the newest version, for the next start. The town runs on meanwhile, and can begin again at any moment: its source changes last, once the packages that the new one needs lie ready. */
import { spawnSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { fetchPackages } from './setup.mjs'
import { becomeOwner } from './town-folder.mjs'

const CHANGED = 'changed.txt'

becomeOwner()
// Who has pulled by hand may come with a conflict.
if (!inConflict().length) {
  git('fetch', '--quiet')
  if (!fetchPackages(file => git('show', `FETCH_HEAD:${file}`))) end('新的软件包没有装好，原因在上面：等网络恢复，或者磁盘有了空间，再执行一次。')
  git('pull', '--quiet', '--autostash')
}
const files = inConflict()
if (files.length) {
  writeFileSync(CHANGED, git('diff', 'stash@{0}^', 'stash@{0}', '--', ...files))
  git('reset', '--quiet')
  // The new version may have removed one of them.
  git('checkout', '--quiet', '--', ...list('ls-files', '--', ...files))
  end(`您改过的文字和新版本有冲突，${files.join('、')} 现在是新版本的。您改过的写在 ${CHANGED} 里（前面有 + 的），照着重新改一遍，再重启：systemctl restart vorlane`)
}
console.log('新版本准备好了，重启以后要等几分钟。')

/** Both versions stand in them, with the signs between: such a source wouldn't start. */
function inConflict() {
  return list('diff', '--name-only', '--diff-filter=U')
}

function list(...words) {
  return git(...words).split('\n').filter(Boolean)
}

function git(...words) {
  const { status, stdout } = spawnSync('git', words, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'inherit'] })
  return status === 0 ? stdout : end('原因在上面：等网络恢复，或者磁盘有了空间，再执行一次。')
}

function end(why) {
  console.error(`没有重启，城市照常运行：${why}`)
  process.exit(1)
}
