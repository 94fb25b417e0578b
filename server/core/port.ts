/** The port at which the town answers. */
import { createServer } from 'node:net'
import { StartupError } from './startup-error'

/** By default only this machine reaches it. */
export const HOST = '127.0.0.1'

export const taking = <Taken>(port: number, listening: Promise<Taken>): Promise<Taken> => listening.catch(({ message }: Error) => {
  throw new StartupError(`城市没有启动，端口 ${port} 用不了（${message}）：请停止占用它的程序，或者用设置 PORT 和 HOST 换一个。`)
})

export async function checkPort(port: number, host = HOST) {
  const probe = createServer()
  await taking(port, new Promise((resolve, reject) => probe.once('error', reject).listen(port, host, () => resolve(undefined))))
  await new Promise(resolve => probe.close(resolve))
}
