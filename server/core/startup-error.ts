import { isDiskFull } from './faults'

/** Why the town can't start, in a sentence for whoever runs it. Nothing was changed. */
export class StartupError extends Error {}

export function endWith(error: unknown): never {
  // After a backup was restored by another user, the system itself says which file it is.
  const isPlain = error instanceof StartupError || (error as NodeJS.ErrnoException).code === 'EACCES'
  console.error(isDiskFull(error) ? '磁盘满了，城市没有启动：请删掉 copies 里的旧备份和 .data/before 里的旧城市，再启动。' : isPlain ? (error as Error).message : error)
  process.exit(1)
}
