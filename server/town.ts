/** The town that the backend serves: the one in its folder, or a new one from the sample. */
import { fillSampleTown, tables } from './rooms'
import { Store } from './store'

/** Without a folder it ends with the process. */
export function openTown(folder?: string): Store {
  const store = new Store(tables, folder && `${folder}/town.db`)
  store.once('sample town', () => fillSampleTown(store))
  return store
}
