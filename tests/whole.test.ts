/** Nothing leads nowhere: every route has its page, and every endpoint its answer, but for those that no page asks for. */
import { existsSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { areas } from '../server/runtime/folders'
import { routes } from '../src/routes'
import { apiEndpoints } from '../src/shared/endpoints'
import { furtherEndpoints } from '../src/shared/further-endpoints'

test('every route has its page', () => {
  expect(routes.map(({ path }) => path).filter(path => !existsSync(`src/${path}.vue`))).toEqual([])
})

test('a route can be pulled down where its page has a handler for it, and nowhere else', () => {
  expect(routes.filter(({ path, pullDownRefresh = false }) => readFileSync(`src/${path}.vue`, 'utf8').includes('onPullDownRefresh(') !== pullDownRefresh)).toEqual([])
})

test('every endpoint has its answer, but for those in unused-endpoints.txt', () => {
  const answered = new Set<string>(areas.flatMap(({ keys }) => keys))
  const unused = readFileSync(new URL('unused-endpoints.txt', import.meta.url), 'utf8').split('\n').filter(Boolean)
  expect(unused.sort()).toEqual(Object.keys({ ...apiEndpoints, ...furtherEndpoints }).filter(key => !answered.has(key)).sort())
})
