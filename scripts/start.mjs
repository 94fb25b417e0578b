/** Installs, builds and serves the app with its local backend. */
import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import learn from './learn.mjs'
import { buildApp, installPackages, load, tellTown } from './setup.mjs'
import { loadSettings, refuseRoot } from './town-folder.mjs'

loadSettings()
refuseRoot()
if (await tellTown([])) {
  console.error('城市还在运行：请先停止它，例如 systemctl stop vorlane。')
  process.exit(1)
}
installPackages()
// Whoever has mistyped one shall not wait for a build to hear of it.
await (await load('check-settings.ts')).default()
// An update and a change of the operator's own met in them: everybody would read both versions, with the signs between.
const unfinished = spawnSync('git', ['diff', '--name-only', '--diff-filter=U'], { encoding: 'utf8' }).stdout?.trim()
if (unfinished) {
  console.error(`更新没有完成：您改过的文字和新版本有冲突，两种都在 ${unfinished.replaceAll('\n', '、')} 里。\`npm run update\` 换成新版本的，也告诉您改过什么。`)
  if (!existsSync('dist/index.html')) process.exit(1)
  console.error('在那以前，App保持原来的样子。')
  await learn()
} else {
  console.log('正在准备App，要几分钟。Building the app, some minutes.')
  await Promise.all([learn(), buildApp()])
}
await load('main.ts')
