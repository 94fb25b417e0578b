import { isDiskFull } from './faults'

/** Why the town can't start, in a sentence for whoever runs it. Nothing was changed. */
export class StartupError extends Error {}

export function endWith(error: unknown): never {
  // After a backup was restored by another user, the system itself says which file it is.
  const isPlain = error instanceof StartupError || (error as NodeJS.ErrnoException).code === 'EACCES'
  console.error(isDiskFull(error) ? '磁盘满了，城市没有启动：请删掉旧的备份（rm -r copies/备份的名称）和恢复前的城市（rm -r .data/before），再启动。' : isPlain ? (error as Error).message : error)
  process.exit(1)
}
