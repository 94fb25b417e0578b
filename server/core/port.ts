/** The port at which the town answers. */
import { createServer } from 'node:net'
import { StartupError } from './startup-error'

/** By default only this machine reaches it. */
export const HOST = '127.0.0.1'

export const taking = <Taken>(port: number, listening: Promise<Taken>): Promise<Taken> => listening.catch(({ message }: Error) => {
  throw new StartupError(`The backend can't listen: ${message}. Stop what uses port ${port}, or set PORT and HOST to others.`)
})

export async function checkPort(port: number, host = HOST) {
  const probe = createServer()
  await taking(port, new Promise((resolve, reject) => probe.once('error', reject).listen(port, host, () => resolve(undefined))))
  await new Promise(resolve => probe.close(resolve))
}
