/** Installs, builds and serves the app with its local backend. */
import { installPackages, load, mustRun, tellTown, tool } from './setup.mjs'

// Its phones get their pages from the build that it started with.
if (await tellTown([])) {
  console.error('The town has a backend that still runs: stop that first.')
  process.exit(1)
}
installPackages()
mustRun(tool('vite'), ['build', '--logLevel', 'warn'])
await load('main.ts')
