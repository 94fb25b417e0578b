/** Everything that must hold: types, style, build, rules, and journeys through the running app. */
import { findChromium, installPackages, run, tool } from './setup.mjs'

installPackages()
const CHROMIUM = findChromium()
const env = { ...process.env, ...CHROMIUM && { CHROMIUM } }

const steps = [
  ['types', 'vue-tsc', ['--noEmit']],
  ['lint', 'eslint', ['.', '--max-warnings', '0']],
  ['build', 'vite', ['build', '--logLevel', 'warn']],
  ['rules', 'vitest', ['run']],
  ['journeys', 'playwright', ['test']],
]
for (const [name, command, args] of steps) {
  console.log(`\n— ${name}`)
  if (!run(tool(command), args, { env })) {
    console.error(`\n${name} failed`)
    process.exit(1)
  }
}
