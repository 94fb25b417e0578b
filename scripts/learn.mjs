/** Has the assistants learn their questions, where these have changed. Tests begin with it, too. */
import { fileURLToPath } from 'node:url'
import { load, mustRunBeside } from './setup.mjs'

const own = fileURLToPath(import.meta.url)

/** In a process of its own: it takes memory that nobody needs afterwards. */
export default () => mustRunBeside(process.execPath, [own])

if (process.argv[1] === own) await load('assistants/learn.ts')
