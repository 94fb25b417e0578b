/** Backs the town up, or restores a backup. `copy` and `put-back` are their names of old, which stand in operators' timers. */
import { installPackages, load } from './setup.mjs'

installPackages()
const { backUp, restore } = await load('runtime/backups.ts')
const { settings } = await load('core/settings.ts')

const [how, folder = 'copies'] = process.argv.slice(2)
try {
  const { dataFolder } = settings()
  if (how === 'backup') {
    console.log(`The town is backed up in ${backUp(dataFolder, folder)}.`)
  } else {
    const { backup, before } = restore(folder, dataFolder)
    console.log(`The town in ${dataFolder} is that of ${backup} now. What was there before is in ${before}.`)
  }
} catch (error) {
  console.error(error.message)
  process.exit(1)
}
