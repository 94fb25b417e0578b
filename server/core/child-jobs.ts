/** The child's side of `inChild`: a file of its own, so that it loads no more than its work needs. */
import { getPriority, setPriority } from 'node:os'
import type { Done } from './child-process'

export function doJobs<Job, Answer>(work: (job: Job) => Promise<Answer> | Answer) {
  // Who only taps comes first.
  setPriority(Math.min(19, getPriority() + 5))
  process.on('disconnect', () => process.exit())
  process.on('message', (job: Job) => void answer(work, job))
}

async function answer<Job, Answer>(work: (job: Job) => Promise<Answer> | Answer, job: Job) {
  let done: Done<Answer>
  try {
    done = { answer: await work(job) }
  } catch (error) {
    done = { fault: String(error) }
  }
  process.send!(done)
}
