/** Files go with the change that forgets them. Where the town is killed in between, its next start finishes it. */
import type { Backend } from '../../core/call'
import type { Row } from '../../core/store'
import { removals, uploads } from './tables'

export function removeFiles(backend: Backend, folder: 'uploads' | 'documents', names: string[]) {
  const rows = names.map(name => backend.store.add(removals, { folder, name }))
  backend.store.afterwards(() => finishRemovals(backend, rows))
}

export function finishRemovals(backend: Backend, rows: Row<typeof removals>[] = backend.store.all(removals)) {
  const { store } = backend
  // One that was sent again since stays.
  const done = rows.filter(({ folder, name }) => store.has(uploads, { path: `/media/uploads/${name}` }) || backend[folder].remove(name))
  if (done.length) store.remove(removals, { id: done.map(({ id }) => id) })
}
