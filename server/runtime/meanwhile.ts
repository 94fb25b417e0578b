/** Opening a big town after an update takes a while, and this thread does nothing else then: another one answers the calls. */
import { Worker } from 'node:worker_threads'

interface Place {
  port: number
  host: string
  /** Asked by the app; all other paths by people. */
  callPaths: string[]
  callHeaders: string[]
}

/** Answers at the town's port until the function that it gives is called. */
export async function answerMeanwhile(place: Place): Promise<() => Promise<unknown>> {
  // Nobody knows yet which one it will be.
  if (!place.port) return async () => {}
  const worker = new Worker(new URL('./meanwhile-worker.mjs', import.meta.url), { workerData: place, execArgv: [] })
  await new Promise((resolve, reject) => worker.once('message', resolve).once('error', reject))
  return () => {
    worker.postMessage('end')
    return new Promise(resolve => worker.once('message', resolve))
  }
}
