/** Installs, builds and serves the app with its local backend. */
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
console.log('Building the app, while the assistants learn their questions.')
keepBuild()
await Promise.all([learn(), mustRunBeside(tool('vite'), ['build', '--logLevel', 'warn'])])
await load('main.ts')
