import { type LogLevel, writeLog } from '@/platform/log'

/** The one logging entry of the app. A service begins its first value with a tag such as "[SpeechWS]". */
function appLog(level: LogLevel, source: string, ...values: unknown[]) {
  writeLog(level, source, ...values)
}

/** The log of one module, named by its path. */
export function logger(module: string) {
  const source = `at ${module}`
  return {
    log: (...values: unknown[]) => appLog('log', source, ...values),
    warn: (...values: unknown[]) => appLog('warn', source, ...values),
    error: (...values: unknown[]) => appLog('error', source, ...values),
  }
}
