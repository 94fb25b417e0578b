export type LogLevel = 'log' | 'warn' | 'error'
type LogHook = (level: LogLevel, source: string, ...values: unknown[]) => void

let hook: LogHook | undefined

/** Hands every log line of the app to `next`; without a hook they go to the console. */
export function setLogHook(next?: LogHook) {
  hook = next
}

export function writeLog(level: LogLevel, source: string, ...values: unknown[]) {
  if (hook) hook(level, source, ...values)
  else console[level](...values, source)
}

/** From here on only errors reach the console. */
export function silenceConsole() {
  console.log = () => {}
  console.warn = () => {}
}
