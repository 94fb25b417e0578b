/** Installs, builds and serves the app with its local backend. */
import learn from './learn.mjs'
import { buildApp, load, tellTown } from './setup.mjs'
import { loadSettings, refuseRoot } from './town-folder.mjs'
import { finishUpdate, installPackages } from './versions.mjs'

loadSettings()
refuseRoot()
if (await tellTown([])) {
  console.error('城市还在运行：请先停止它，例如 systemctl stop vorlane。')
  process.exit(1)
}
finishUpdate()
installPackages()
// Whoever has mistyped one shall not wait for a build to hear of it.
await (await load('check-settings.ts')).default()
console.log('正在准备App，要几分钟。Building the app, some minutes.')
await Promise.all([learn(), buildApp()])
await load('main.ts')
