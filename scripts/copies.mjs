/** Copies the town, or puts a copy in its place. */
import { installPackages, load } from './setup.mjs'

installPackages()
const { copyTown, putBack } = await load('runtime/copies.ts')
const { settings } = await load('core/settings.ts')

const [how, folder = 'copies'] = process.argv.slice(2)
try {
  const { dataFolder } = settings()
  if (how === 'copy') {
    console.log(`The town lies in ${copyTown(dataFolder, folder)} too.`)
  } else {
    const { copy, before } = putBack(folder, dataFolder)
    console.log(`The town in ${dataFolder} is that of ${copy} now. What was there lies in ${before}.`)
  }
} catch (error) {
  console.error(error.message)
  process.exit(1)
}
