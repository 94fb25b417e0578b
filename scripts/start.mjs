/** Installs, builds and serves the app with its local backend. */
import learn from './learn.mjs'
import { installPackages, keepBuild, load, mustRunBeside, tellTown, tool } from './setup.mjs'

if (await tellTown([])) {
  console.error('The town has a backend that still runs: stop that first.')
  process.exit(1)
}
installPackages()
console.log('Building the app, while the assistants learn their questions.')
keepBuild()
await Promise.all([learn(), mustRunBeside(tool('vite'), ['build', '--logLevel', 'warn'])])
await load('main.ts')
