/** Serves the app from its sources; the app and the backend reload while one writes. */
import { installPackages, runTogether, tool } from './setup.mjs'

installPackages()
runTogether(
  // The app comes from its sources; an older build would only be mistaken for it.
  [tool('tsx'), ['watch', '--clear-screen=false', 'server/main.ts'], { APP_FOLDER: '' }],
  [tool('vite'), []],
)
