/** What went wrong, as the log tells it. */
const TOLD_AGAIN = 10 * 60_000
let toldFull = 0

export const isDiskFull = (error: unknown) => ['SQLITE_FULL', 'ENOSPC'].includes(String((error as NodeJS.ErrnoException).code))

export function logFault(where: string, error: unknown) {
  if (!isDiskFull(error)) return console.error(where, error)
  // Each change fails for the same reason then, and a log of them would need room as well.
  if (Date.now() - toldFull < TOLD_AGAIN) return
  toldFull = Date.now()
  console.error('磁盘满了，什么都保存不了：请删掉旧的备份（rm -r copies/备份的名称）和恢复前的城市（rm -r .data/before）。')
}
