/** Backups of a whole town and how they are restored: its records, its files, and the secret that opens them. */
import { copyFileSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync, statfsSync, statSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import { StartupError } from '../core/startup-error'
import { checkFile, continueIds, copyFile, holdFolder } from '../core/store/database'
import { DAY } from '../core/town-time'
import { isSameTown } from '../identity/accounts/secret'

/** Without what the running backend notes for itself, and the former towns that a restore has kept. */
const partsOf = (folder: string) => readdirSync(folder).filter(name => !/^(running|before)\b/.test(name))
const newName = () => new Date().toISOString().replaceAll(':', '-')
/** Its files are as old as their last copy. */
export const madeAt = (backup: string): number => Date.parse(basename(backup).replace(/T(\d\d)-(\d\d)-/, 'T$1:$2:')) || statSync(`${backup}/town.db`).mtimeMs

/** The town may go on meanwhile: its records come first, then the files that they name. */
export function backUp(folder: string, into: string): string {
  const file = `${folder}/town.db`
  if (!existsSync(file)) throw new StartupError(`There is no town in ${folder}.`)
  checkRestore(folder)
  const { ino } = statSync(file)
  const backup = `${into}/${newName()}`
  fill(backup, coming => {
    checkRoom(folder, coming)
    copyFile(file, `${coming}/town.db`)
    copyParts(folder, coming, partsOf(folder).filter(name => !name.startsWith('town.db')))
    if (statSync(file, { throwIfNoEntry: false })?.ino !== ino) throw new StartupError(`The town in ${folder} was restored meanwhile, and nothing was backed up: do it again.`)
  })
  return backup
}

/** What the town itself needs to go on. */
const LEFT = 200 * 1024 ** 2

/** On a full disk nobody's order is saved, and old backups are what fills it. */
function checkRoom(folder: string, into: string) {
  const { bavail, bsize } = statfsSync(into)
  const needed = partsOf(folder).reduce((sum, name) => sum + sizeOf(`${folder}/${name}`), 0)
  const inMb = (size: number) => `${Math.ceil(size / 1024 ** 2)} MB`
  if (bavail * bsize < needed + LEFT) throw new StartupError(`A backup takes ${inMb(needed)}, and ${dirname(into)} has only ${inMb(bavail * bsize)} left: nothing was backed up. Remove old backups there, or name another disk.`)
}

/** Of what is taken away meanwhile nothing counts. */
function sizeOf(path: string): number {
  const found = statSync(path, { throwIfNoEntry: false })
  return found?.isDirectory() ? readdirSync(path).reduce((sum, name) => sum + sizeOf(`${path}/${name}`), 0) : found?.size ?? 0
}

export interface Restored { backup: string; /** The former town. */ before: string }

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
  fill(`${before}.copy`, coming => {
    copyParts(backup, coming, partsOf(backup))
    // On a new machine one may have begun a town before restoring: that one knows nothing of what this one has given.
    continueIds(`${coming}/town.db`, isSameTown(folder, backup) ? `${folder}/town.db` : undefined)
  })
  mkdirSync(before)
  moveParts(folder, before)
  moveParts(`${before}.copy`, folder)
  // The former town went there already when an earlier try was interrupted.
  const restored = { backup, before: interrupted.map(copy => copy.replace(/\.copy$/, '')).find(former => existsSync(`${former}/town.db`)) ?? before }
  note(restored)
  for (const unfinished of [...interrupted, `${before}.copy`]) rmSync(unfinished, { recursive: true })
  letGo()
  return restored
}

/** Newer ones may lie on another disk. Whoever names a backup has chosen it. */
function checkAge(backup: string, folder: string) {
  const changedAt = Math.max(...['town.db', 'town.db-wal'].map(name => statSync(`${folder}/${name}`, { throwIfNoEntry: false })?.mtimeMs ?? 0))
  // Names go by this clock, whatever the disk's says.
  const days = Math.floor((Math.min(changedAt, Date.now()) - madeAt(backup)) / DAY)
  if (days >= 2) throw new StartupError(`The newest backup there, ${backup}, is ${days} days older than the town, and nothing was restored. If there is no newer one elsewhere, name it: \`npm run restore -- ${backup}\`.`)
}

const unfinishedIn = (folder: string) =>
  existsSync(`${folder}/before`) ? readdirSync(`${folder}/before`).filter(name => name.endsWith('.copy')).map(name => `${folder}/before/${name}`) : []

/** A restore that was interrupted between two files leaves neither town whole: a start there would begin a new one, or have another secret. */
export function checkRestore(folder: string) {
  if (unfinishedIn(folder).length) throw new StartupError(`A restore into ${folder} was interrupted. \`npm run restore\` does it again; what was there before is in ${folder}/before.`)
}

/** People's files without their records: a new town beside them would hide that these are lost. */
export function checkRecords(folder: string) {
  const has = (name: string) => existsSync(`${folder}/${name}`)
  if (!has('town.db') && !has('town.json') && (has('uploads') || has('documents'))) {
    throw new StartupError(`${folder} holds a town’s files, but not its records (town.db), and no new town was begun there. \`npm run restore\` restores the newest backup; a new town needs an empty folder.`)
  }
}

function newestIn(folder: string): string {
  const newest = existsSync(folder) && readdirSync(folder).sort().findLast(name => !name.endsWith('.part') && isBackup(`${folder}/${name}`))
  if (!newest) throw new StartupError(`There is no backup in ${folder}.`)
  return `${folder}/${newest}`
}

function isBackup(folder: string): boolean {
  try {
    return statSync(`${folder}/town.db`, { throwIfNoEntry: false }) !== undefined
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    if (code === 'ENOTDIR') return false
    // An older one in its place would lose days without a word.
    throw new StartupError(`${folder} can't be read by this account (${code}), and nothing was changed: run the command as its owner, or name the backup that you want.`)
  }
}

/** A folder has its name only when all of it is there. */
function fill(folder: string, work: (coming: string) => void) {
  const coming = `${folder}.part`
  mkdirSync(coming, { recursive: true, mode: 0o700 })
  removeInterrupted(dirname(folder))
  try {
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
