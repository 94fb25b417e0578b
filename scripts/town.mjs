/** Tells the running backend to make something happen in its town. */
import { tellTown } from './setup.mjs'

const reply = await tellTown(process.argv.slice(2))
if (!reply) {
  console.error('The backend is not running: start it with `npm start`.')
  process.exit(1)
}
console.log(await reply.text())
process.exit(reply.ok ? 0 : 1)
