/** Backs the town up, or restores a backup. `copy` and `put-back` are their names of old, which stand in operators' timers. */
import { existsSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { hasPackages, installPackages, load, tellTown } from './setup.mjs'
import { giveToOwner, loadSettings, townFolder } from './town-folder.mjs'

loadSettings()
const [how, named] = process.argv.slice(2)
const folder = named ?? 'copies'
const written = [townFolder()]
if (!existsSync(folder) || !named) written.push(folder)
giveToOwner(written)

// After an update was fetched the town still runs on the former ones: they stay until it starts again.
if (!hasPackages()) {
  written.push('node_modules')
  installPackages()
}
const { backUp, restore } = await load('runtime/backups.ts')
const { settings } = await load('core/settings.ts')
const { secretKeptIn } = await load('identity/accounts/secret.ts')

try {
  const { dataFolder, secret } = settings()
  const town = `The town in ${resolve(dataFolder)}`
  if (how === 'backup') {
    const backup = backUp(dataFolder, folder)
    written.push(backup)
    console.log(`${town} is backed up in ${backup}.`)
    if (!await tellTown([])) console.error('No town runs there. If yours lies elsewhere, this isn\'t its backup: name its folder in .env, such as DATA=/mnt/town, and do it again.')
    if (named && statSync(backup).dev === statSync(dataFolder).dev) console.error(`${folder} lies on the town's own disk, and would be lost with it. If it should be another one, that isn't mounted.`)
    if (!secretKeptIn(backup)) console.log('Keep the setting TOKEN_SECRET too: the backup doesn\'t hold it, and without it identity and bank numbers are lost.')
  } else {
    const { earlierLists, lostSince } = await load('runtime/lost-since.ts')
    let lost, earlier
    const { backup, before } = restore(folder, dataFolder, restored => {
      earlier = earlierLists(restored.before)
      lost = readdirSync(restored.before).length ? lostSince(restored, dataFolder, secret ?? secretKeptIn(dataFolder)) : undefined
      // Whoever closes the window would pay twice.
      if (lost) writeFileSync(`${restored.before}.txt`, `${lost}\n`, { mode: 0o600 })
    })
    console.log(`${town} is that of ${backup} now.${readdirSync(before).length ? ` What was there before is in ${before}.` : ''}`)
    if (lost) console.log(`${lost}\nThis stands in ${before}.txt, too.`)
    else if (lost === '') console.log('Since that backup you had noted no payment.')
    if (earlier.length) console.log(`An earlier restore has told what to note again, and transfer nothing twice: do all that ${earlier.join(' and ')} says, too, then delete it.`)
    if (!secretKeptIn(dataFolder)) console.log('Its secret isn\'t in the backup: start it with the same setting TOKEN_SECRET as before, or identity and bank numbers are empty.')
  }
} catch (error) {
  console.error(error.message)
  process.exit(1)
}
