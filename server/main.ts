/** Starts the backend, or tells in a sentence why it can't. */
import { isDiskFull } from './core/faults'
import { settings } from './core/settings'
import { StartupError } from './core/startup-error'
import { timeText } from './core/town-time'

for (const level of ['log', 'warn', 'error'] as const) {
  const say = console[level]
  console[level] = (...words) => say(timeText(Date.now()), ...words)
}

try {
  // Before anything is loaded that reads them by itself.
  settings()
  const { start } = await import('./start')
  await start()
} catch (error) {
  // After a backup was restored by another user, the system itself says which file it is.
  const isPlain = error instanceof StartupError || (error as NodeJS.ErrnoException).code === 'EACCES'
  console.error(isDiskFull(error) ? 'The disk is full: the town opens as soon as there is room.' : isPlain ? (error as Error).message : error)
  process.exit(1)
}
