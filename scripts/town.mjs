/** Tells the running backend to make something happen in its town. */
import { existsSync, readFileSync } from 'node:fs'

const file = `${process.env.DATA ?? '.data'}/running.json`
const reply = existsSync(file) && await command(JSON.parse(readFileSync(file, 'utf8')), process.argv.slice(2)).catch(() => undefined)
if (!reply) {
  console.error('The backend is not running: start it with `npm start`.')
  process.exit(1)
}
console.log(await reply.text())
process.exit(reply.ok ? 0 : 1)

function command({ url, key }, words) {
  return fetch(`${url}/town`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${key}` },
    body: JSON.stringify(words),
  })
}
