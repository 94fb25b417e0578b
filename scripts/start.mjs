/** Installs, builds and serves the app with its local backend. */
import learn from './learn.mjs'
import { installPackages, keepBuild, load, mustRun, tellTown, tool } from './setup.mjs'

if (await tellTown([])) {
  console.error('The town has a backend that still runs: stop that first.')
  process.exit(1)
}
installPackages()
learn()
keepBuild()
mustRun(tool('vite'), ['build', '--logLevel', 'warn'])
await load('main.ts')
