/** What isn't built yet. Both lists can only shrink: a line goes when its page or its answer has come. */
import { existsSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { areas } from '../server/areas'
import { routes } from '../src/routes'
import { apiEndpoints } from '../src/utils/endpoints'

const listed = (file: string) => readFileSync(new URL(file, import.meta.url), 'utf8').split('\n').filter(Boolean)

test('every route has its page, but for the ones listed in open-pages.txt', () => {
  const missing = routes.map(({ path }) => path).filter(path => !existsSync(`src/${path}.vue`))
  expect(missing).toEqual(listed('open-pages.txt'))
})

test('every endpoint has its answer, but for the ones listed in open-endpoints.txt', () => {
  const answered = new Set<string>(areas.flatMap(({ keys }) => keys))
  expect(Object.keys(apiEndpoints).filter(key => !answered.has(key))).toEqual(listed('open-endpoints.txt'))
})
