/** Backups of a whole town and how they are restored: its records, its files, and the secret that opens them. */
import { appendFileSync, copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statfsSync, statSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import { StartupError } from '../core/startup-error'
import { checkFile, continueIds, copyFile, holdFolder } from '../core/store/database'
import { DAY, HOUR } from '../core/town-time'
import { isSameTown } from '../identity/accounts/secret'

/** Without what the running backend notes for itself, and the former towns that a restore has kept. */
const partsOf = (folder: string) => readdirSync(folder).filter(name => !/^(running|before)\b/.test(name))
/** In China's time, by which people choose one. The "Z" stays, since operators' timers remove by it; the "_" tells it from names of old, which keep the world's time and sort before. */
const newName = () => new Date(Date.now() + 8 * HOUR).toISOString().replace('T', '_').replaceAll(':', '-')
/** What a restore has told its operator to do again. It stays with its town, and is never copied: bank accounts stand in it. */
export const TO_DO = 'to-do.txt'
const copiedOf = (folder: string) => partsOf(folder).filter(name => name !== TO_DO)
/** Its files are as old as their last copy. */
export const madeAt = (backup: string): number => Date.parse(basename(backup).replace(/_(.*)Z$/, 'T$1+08:00').replace(/T(\d\d)-(\d\d)-/, 'T$1:$2:')) || statSync(`${backup}/town.db`).mtimeMs

/** The town may go on meanwhile: its records come first, then the files that they name. */
export function backUp(folder: string, into: string): string {
  const file = `${folder}/town.db`
  if (!existsSync(file)) throw new StartupError(`${folder} 里没有城市。`)
  checkRestore(folder)
  const { ino } = statSync(file)
  const backup = `${into}/${newName()}`
  fill(backup, coming => {
    checkRoom(folder, coming, into)
    copyFile(file, `${coming}/town.db`)
    copyParts(folder, coming, copiedOf(folder).filter(name => !name.startsWith('town.db')))
    if (statSync(file, { throwIfNoEntry: false })?.ino !== ino) throw new StartupError(`备份时 ${folder} 里的城市被恢复了：请再备份一次。`)
  })
  return backup
}

/** What the town itself needs to go on. */
const LEFT = 200 * 1024 ** 2

/** On a full disk nobody's order is saved, and old backups are what fills it. */
function checkRoom(folder: string, into: string, copies = 'copies') {
  const { bavail, bsize } = statfsSync(into)
  const needed = partsOf(folder).reduce((sum, name) => sum + sizeOf(`${folder}/${name}`), 0)
  const inMb = (size: number) => `${Math.ceil(size / 1024 ** 2)} MB`
  if (bavail * bsize < needed + LEFT) throw new StartupError(`需要 ${inMb(needed + LEFT)}，${dirname(into)} 只剩 ${inMb(bavail * bsize)}。请删掉旧的备份（rm -r ${copies}/备份的名称），或者把备份放到别的磁盘上。`)
}

/** Of what is taken away meanwhile nothing counts. */
function sizeOf(path: string): number {
  const found = statSync(path, { throwIfNoEntry: false })
  return found?.isDirectory() ? readdirSync(path).reduce((sum, name) => sum + sizeOf(`${path}/${name}`), 0) : found?.size ?? 0
}

export interface Restored { backup: string; /** The former town. */ before: string }

/** A town's restores, a line each: when the backup was made, and the name of the town that it replaced. */
const RESTORES = 'restores'

/** The town that had gone on from the backup. What was left last may know less: where it came from an older backup by mistake, that is the one which it had replaced. */
export function wentOnFrom({ backup, before }: Restored): string {
  const restores = existsSync(`${before}/${RESTORES}`) ? readFileSync(`${before}/${RESTORES}`, 'utf8').trim().split('\n').map(line => line.split(' ')) : []
  const made = madeAt(backup)
  const skipped = restores.find(([from, replaced]) => Number(from) < made && made <= madeAt(replaced))
  return skipped ? wentOnFrom({ backup, before: `${dirname(before)}/${skipped[1]}` }) : before
}

/**
 * `from` is a backup, or a folder of backups: its newest. What was there before stays within the town's folder.
 * `note` writes down what gets lost: whoever is interrupted before that does all of it again.
 */
export function restore(from: string, folder: string, note = (_: Restored) => {}): Restored {
  const letGo = holdFolder(folder)
  const backup = existsSync(`${from}/town.db`) ? from : newestIn(from)
  checkFile(`${backup}/town.db`)
  if (backup !== from) checkAge(backup, folder)
  const interrupted = unfinishedIn(folder)
  const before = `${folder}/before/${newName()}`
  // The former town went there already when an earlier try was interrupted.
  const restored = { backup, before: interrupted.map(copy => copy.replace(/\.copy$/, '')).find(former => existsSync(`${former}/town.db`)) ?? before }
  fill(`${before}.copy`, coming => {
    checkRoom(backup, coming)
    copyParts(backup, coming, copiedOf(backup))
    // On a new machine one may have begun a town before restoring: that one knows nothing of what this one has given.
    continueIds(`${coming}/town.db`, isSameTown(folder, backup) ? `${folder}/town.db` : undefined)
    appendFileSync(`${coming}/${RESTORES}`, `${madeAt(backup)} ${basename(restored.before)}\n`)
  })
  mkdirSync(before)
  moveParts(folder, before)
  moveParts(`${before}.copy`, folder)
  note(restored)
  for (const unfinished of [...interrupted, `${before}.copy`]) rmSync(unfinished, { recursive: true })
  letGo()
  return restored
}

const writtenAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs
const changedAt = (folder: string) => Math.max(writtenAt(`${folder}/town.db`) ?? 0, writtenAt(`${folder}/town.db-wal`) ?? 0)

/** Whether anybody has started the town since it was restored: that note is the last thing a restore writes. */
export const hasRun = (folder: string) => changedAt(folder) > (writtenAt(`${folder}/${RESTORES}`) ?? Infinity)

/** Newer ones may lie on another disk. Whoever names a backup has chosen it. */
function checkAge(backup: string, folder: string) {
  // Names go by this clock, whatever the disk's says.
  const days = Math.floor((Math.min(changedAt(folder), Date.now()) - madeAt(backup)) / DAY)
  if (days >= 2) throw new StartupError(`那里最新的备份 ${backup} 比城市早 ${days} 天。别处没有更新的备份时，请写上它：\`npm run restore -- ${backup}\`。`)
}

const unfinishedIn = (folder: string) =>
  existsSync(`${folder}/before`) ? readdirSync(`${folder}/before`).filter(name => name.endsWith('.copy')).map(name => `${folder}/before/${name}`) : []

/** A restore that was interrupted between two files leaves neither town whole: a start there would begin a new one, or have another secret. */
export function checkRestore(folder: string) {
  if (unfinishedIn(folder).length) throw new StartupError(`${folder} 的恢复中断了：请用 \`npm run restore\` 重新恢复。恢复前的城市在 ${folder}/before 里。`)
}

/** People's files without their records: a new town beside them would hide that these are lost. */
export function checkRecords(folder: string) {
  const has = (name: string) => existsSync(`${folder}/${name}`)
  if (!has('town.db') && !has('town.json') && (has('uploads') || has('documents'))) {
    throw new StartupError(`${folder} 里有城市的文件，却没有它的记录（town.db），所以没有开始新的城市。\`npm run restore\` 恢复最新的备份；新的城市需要空的文件夹。`)
  }
}

function newestIn(folder: string): string {
  const newest = existsSync(folder) && readdirSync(folder).sort().findLast(name => !name.endsWith('.part') && isBackup(`${folder}/${name}`))
  if (!newest) throw new StartupError(`没有找到备份 ${folder}。有哪些：ls copies。备份在别的磁盘上时，写上它的位置：npm run restore -- /mnt/disk`)
  return `${folder}/${newest}`
}

function isBackup(folder: string): boolean {
  try {
    return statSync(`${folder}/town.db`, { throwIfNoEntry: false }) !== undefined
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    if (code === 'ENOTDIR') return false
    // An older one in its place would lose days without a word.
    throw new StartupError(`这个账号读不了 ${folder}（${code}）。请以它的主人执行，或者写上您要的备份。`)
  }
}

/** A folder has its name only when all of it is there. */
function fill(folder: string, work: (coming: string) => void) {
  const coming = `${folder}.part`
  mkdirSync(coming, { recursive: true, mode: 0o700 })
  try {
    removeInterrupted(dirname(folder))
    work(coming)
    renameSync(coming, folder)
  } catch (error) {
    rmSync(coming, { recursive: true })
    throw error
  }
}

/** Who was killed while copying left everybody's documents there. Another copy may be on its way beside this one, but not since yesterday. */
function removeInterrupted(folder: string) {
  for (const name of readdirSync(folder).filter(name => name.endsWith('.part'))) {
    const part = `${folder}/${name}`
    if ((statSync(part, { throwIfNoEntry: false })?.mtimeMs ?? Infinity) < Date.now() - DAY) rmSync(part, { recursive: true, force: true })
  }
}

/** Whoever takes a picture back meanwhile doesn't interrupt the backup. */
function copyParts(from: string, to: string, parts: string[]) {
  for (const name of parts) {
    const [part, copy] = [`${from}/${name}`, `${to}/${name}`]
    if (statSync(part, { throwIfNoEntry: false })?.isDirectory()) {
      mkdirSync(copy)
      copyParts(part, copy, readdirSync(part))
      continue
    }
    try {
      copyFileSync(part, copy)
    } catch (error) {
      if (existsSync(part)) throw error
    }
  }
}

function moveParts(from: string, to: string) {
  for (const name of partsOf(from)) renameSync(`${from}/${name}`, `${to}/${name}`)
}
