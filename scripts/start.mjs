/** Installs, builds and serves the app with its local backend. */
import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import learn from './learn.mjs'
import { installPackages, keepBuild, load, mustRunBeside, tellTown, tool } from './setup.mjs'
import { loadSettings, refuseRoot } from './town-folder.mjs'

loadSettings()
refuseRoot()
if (await tellTown([])) {
  console.error('The town has a backend that still runs: stop that first.')
  process.exit(1)
}
installPackages()
// Whoever has mistyped one shall not wait for a build to hear of it.
await (await load('check-settings.ts')).default()
// An update and a change of the operator's own met in them: everybody would read both versions, with the signs between.
const unfinished = spawnSync('git', ['diff', '--name-only', '--diff-filter=U'], { encoding: 'utf8' }).stdout?.trim()
if (unfinished) {
  console.error(`An update isn't finished: ${unfinished.replaceAll('\n', ', ')} holds two versions. \`git reset --hard\` takes the new one; then start again. docs/operator.zh.md tells how to bring back what you had changed.`)
  if (!existsSync('dist/index.html')) process.exit(1)
  console.error('Until then the app stays as it was built last.')
  await learn()
} else {
  console.log('Building the app, while the assistants learn their questions.')
  keepBuild()
  await Promise.all([learn(), mustRunBeside(tool('vite'), ['build', '--logLevel', 'warn'])])
}
await load('main.ts')
