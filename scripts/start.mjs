/** Installs, builds and serves the app with its local backend. */
import { installPackages, mustRun, runTogether, tool } from './setup.mjs'

installPackages()
mustRun(tool('vite'), ['build', '--logLevel', 'warn'])
runTogether([tool('tsx'), ['server/main.ts']])
