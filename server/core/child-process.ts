/**
 * Work that would hold everybody up, or takes memory that only a process gives back at its end. A child process does it, one job after
 * the other: it starts with the first job, and again when it broke, and ends when it had nothing to do for a minute.
 *
 *     const readPhoto = inChild<Photo, Line[]>(new URL('./reader.ts', import.meta.url))     // in a `wait` of the backend
 *     doJobs((photo: Photo) => linesOf(photo))                                              // in reader.ts, from './child-jobs'
 */
import { type ChildProcess, fork } from 'node:child_process'
import { refuse } from './call'
import { turnstile } from './turns'

/** Phones give up after 30 seconds: who would wait longer hears it before, and then nobody needs the answer. */
const LONGEST_WAIT = 20_000
const LONGEST_JOB = 30_000
const IDLE = 60_000

export type Done<Answer> = { answer: Answer } | { fault: string }

/** Gives what the child answers. Throws when it can't do the job, or can't run on this machine at all. */
export function inChild<Job, Answer>(module: URL, idle = IDLE) {
  let child: ChildProcess | undefined
  let rest: NodeJS.Timeout | undefined
  const enter = turnstile()

  function start(): ChildProcess {
    const started = fork(module, { execArgv: ['--import', 'tsx'], serialization: 'advanced' })
    // It keeps nobody from ending, and ends with whoever started it.
    started.unref()
    started.channel?.unref()
    // An error that nobody takes would end the backend too.
    return started.on('error', () => {})
  }

  const end = () => {
    child?.kill('SIGKILL')
    child = undefined
  }

  async function have(job: Job): Promise<Answer> {
    clearTimeout(rest)
    const worker = child = child?.connected ? child : start()
    const late = setTimeout(end, LONGEST_JOB)
    const done = await new Promise<Done<Answer>>(resolve => {
      const fail = (why: unknown) => {
        end()
        resolve({ fault: `${module.pathname} ended: ${String(why)}` })
      }
      worker.once('message', resolve).once('exit', fail)
      worker.send(job as object, error => { if (error) fail(error) })
    })
    clearTimeout(late)
    worker.removeAllListeners('exit')
    rest = setTimeout(end, idle).unref()
    if ('fault' in done) throw new Error(done.fault)
    return done.answer
  }

  return async (job: Job): Promise<Answer> => {
    const asked = performance.now()
    const leave = await enter()
    try {
      if (performance.now() - asked > LONGEST_WAIT) refuse('现在使用的人较多，请稍后再试')
      return await have(job)
    } finally {
      leave()
    }
  }
}
