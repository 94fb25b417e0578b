/** The child that `child-process.test.ts` tries: what its jobs say happens. */
import { doJobs } from './child-jobs'

doJobs(async (job: string) => {
  if (job === 'end') process.exit(3)
  if (job === 'fail') throw new Error('no such photo')
  await new Promise(resolve => setTimeout(resolve, job === 'slow' ? 200 : 0))
  return { job, by: process.pid }
})
