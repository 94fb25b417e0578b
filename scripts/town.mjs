/** Tells the running backend to make something happen in its town. */
import { resolve } from 'node:path'
import { tellTown } from './setup.mjs'
import { loadSettings, townFolder } from './town-folder.mjs'

loadSettings()
const reply = await tellTown(process.argv.slice(2))
if (!reply) {
  console.error(`The backend is not running in ${resolve(townFolder())}: start it with \`systemctl start vorlane\` where it is a service, else with \`npm start\`. If it lies elsewhere, name its folder in .env, such as DATA=/mnt/town.`)
  process.exit(1)
}
// What goes into a file is an answer, never the reason why there is none.
console[reply.ok ? 'log' : 'error'](await reply.text())
process.exit(reply.ok ? 0 : 1)
