/** Serves the app from its sources; the app and the backend reload while one writes. */
import { installPackages, runTogether, tool } from './setup.mjs'

installPackages()
runTogether(
  [tool('tsx'), ['watch', '--clear-screen=false', 'server/main.ts']],
  [tool('vite'), []],
)
