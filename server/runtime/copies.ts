/** Whole copies of a town, and their way back: its records, its files, and the secret that opens them. */
import { copyFileSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs'
import { Hindrance } from '../core/hindrance'
import { checkFile, copyFile, holdFolder } from '../core/store/database'

/** Without what the running backend notes for itself, and what made place for a copy. */
const partsOf = (folder: string) => readdirSync(folder).filter(name => !/^(running|before)\b/.test(name))
const newName = () => new Date().toISOString().replaceAll(':', '-')

/** The town may go on meanwhile: its records come first, then the files that they name. */
export function copyTown(folder: string, into: string): string {
  if (!existsSync(`${folder}/town.db`)) throw new Hindrance(`There is no town in ${folder}.`)
  const copy = `${into}/${newName()}`
  fill(copy, coming => {
    copyFile(`${folder}/town.db`, `${coming}/town.db`)
    copyParts(folder, coming, partsOf(folder).filter(name => !name.startsWith('town.db')))
  })
  return copy
}

/** `from` is a copy, or a folder of copies: its newest. What made place stays within the town's folder. */
export function putBack(from: string, folder: string): { copy: string; before: string } {
  const letGo = holdFolder(folder)
  const copy = existsSync(`${from}/town.db`) ? from : newestIn(from)
  checkFile(`${copy}/town.db`)
  const brokenOff = unfinishedIn(folder)
  const before = `${folder}/before/${newName()}`
  fill(`${before}.copy`, coming => copyParts(copy, coming, partsOf(copy)))
  mkdirSync(before)
  moveParts(folder, before)
  moveParts(`${before}.copy`, folder)
  for (const unfinished of [...brokenOff, `${before}.copy`]) rmSync(unfinished, { recursive: true })
  letGo()
  return { copy, before }
}

const unfinishedIn = (folder: string) =>
  existsSync(`${folder}/before`) ? readdirSync(`${folder}/before`).filter(name => name.endsWith('.copy')).map(name => `${folder}/before/${name}`) : []

/** Broken off between two files it leaves neither town whole: whoever started there would begin a new one, or have another secret. */
export function checkPutBack(folder: string) {
  if (unfinishedIn(folder).length) throw new Hindrance(`A copy was being put back into ${folder}, and that was broken off. \`npm run put-back\` does it anew; what was there lies in ${folder}/before.`)
}

function newestIn(folder: string): string {
  const newest = existsSync(folder) && readdirSync(folder).filter(name => existsSync(`${folder}/${name}/town.db`) && !name.endsWith('.part')).sort().at(-1)
  if (!newest) throw new Hindrance(`There is no copy in ${folder}.`)
  return `${folder}/${newest}`
}

/** A folder has its name only when all of it is there. */
function fill(folder: string, work: (coming: string) => void) {
  const coming = `${folder}.part`
  mkdirSync(coming, { recursive: true, mode: 0o700 })
  try {
    work(coming)
    renameSync(coming, folder)
  } catch (error) {
    rmSync(coming, { recursive: true })
    throw error
  }
}

/** Whoever takes a picture back meanwhile doesn't break the copy off. */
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
