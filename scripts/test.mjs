/** Everything that must hold: types, style, build, rules, and journeys through the running app. */
import { spawn } from 'node:child_process'
import learn from './learn.mjs'
import { findChromium, mustRun, tool } from './setup.mjs'
import { installPackages } from './versions.mjs'

installPackages()
const CHROMIUM = await findChromium()
await learn()

const checks = ['types', 'lint', 'build', 'rules']
console.log(`Running ${checks.join(', ')} side by side, then the journeys: some minutes each.`)
const failed = (await Promise.all(checks.map(check))).filter(Boolean)
if (failed.length) {
  console.error(`\nFailed: ${failed.join(', ')}`)
  process.exit(1)
}

console.log('\n— journeys')
mustRun(tool('playwright'), ['test'], { env: { ...process.env, ...CHROMIUM && { CHROMIUM } } })

/** Gives the name of what failed. The checks run side by side; each is told as a whole when it has ended. */
function check(name) {
  return new Promise(resolve => {
    const told = []
    const running = spawn('npm', ['run', '--silent', name])
    for (const output of [running.stdout, running.stderr]) output.on('data', piece => told.push(piece))
    running.on('error', error => told.push(Buffer.from(String(error))))
    running.on('close', code => {
      console.log(`\n— ${name}\n${Buffer.concat(told)}`.trimEnd())
      resolve(code === 0 ? undefined : name)
    })
  })
}
