/** Starts the backend, or tells in a sentence why it can't. */
import { settings } from './core/settings'
import { endWith } from './core/startup-error'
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
  endWith(error)
}
