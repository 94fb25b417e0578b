/** Backs the town up, or restores a backup. `copy` and `put-back` are their names of old, which stand in operators' timers. */
import { readdirSync } from 'node:fs'
import { hasPackages, installPackages, load } from './setup.mjs'

// After an update was fetched the town still runs on the former ones: they stay until it starts again.
if (!hasPackages()) installPackages()
const { backUp, restore } = await load('runtime/backups.ts')
const { settings } = await load('core/settings.ts')
const { secretKeptIn } = await load('identity/accounts/secret.ts')

const [how, folder = 'copies'] = process.argv.slice(2)
try {
  const { dataFolder } = settings()
  if (how === 'backup') {
    const backup = backUp(dataFolder, folder)
    console.log(`The town is backed up in ${backup}.`)
    if (!secretKeptIn(backup)) console.log('Keep the setting TOKEN_SECRET too: the backup doesn\'t hold it, and without it identity and bank numbers are lost.')
  } else {
    const { backup, before } = restore(folder, dataFolder)
    console.log(`The town in ${dataFolder} is that of ${backup} now.${readdirSync(before).length ? ` What was there before is in ${before}.` : ''}`)
    if (!secretKeptIn(dataFolder)) console.log('Its secret isn\'t in the backup: start it with the same setting TOKEN_SECRET as before, or identity and bank numbers are empty.')
  }
} catch (error) {
  console.error(error.message)
  process.exit(1)
}
