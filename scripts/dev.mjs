/** Serves the app from its sources; the app and the backend reload while one writes. */
import learn from './learn.mjs'
import { runTogether, tool } from './setup.mjs'
import { loadSettings } from './town-folder.mjs'
import { installPackages } from './versions.mjs'

loadSettings()
installPackages()
await learn()
runTogether(
  // The app comes from its sources; an older build would only be mistaken for it.
  [tool('tsx'), ['watch', '--clear-screen=false', '--include', 'learned/*', '--include', 'server/tools/hearing/questions/**/*.txt', 'server/main.ts'], { APP_FOLDER: '' }],
  // Questions are learned while one writes them; the backend reads them anew, and their answers.
  [tool('tsx'), ['watch', '--clear-screen=false', '--include', 'server/tools/hearing/questions/**/*.txt', 'scripts/learn.mjs']],
  [tool('vite'), []],
)
