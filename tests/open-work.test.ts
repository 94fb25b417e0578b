/** What isn't built yet, in one file for each subject. The lists only shrink: a line goes when its page or its answer has come. */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { areas } from '../server/rooms'
import { routes } from '../src/routes'
import { apiEndpoints } from '../src/utils/endpoints'
import { furtherEndpoints } from '../src/utils/further-endpoints'

const here = new URL('.', import.meta.url)
const lines = (file: string) => readFileSync(new URL(file, here), 'utf8').split('\n').filter(Boolean)
const listed = (folder: string) => readdirSync(new URL(folder, here)).flatMap(file => lines(`${folder}/${file}`))

test('every route has its page, but for those listed in open-pages', () => {
  const missing = routes.map(({ path }) => path).filter(path => !existsSync(`src/${path}.vue`))
  expect(listed('open-pages').sort()).toEqual(missing.sort())
})

test('every endpoint has its answer, but for those listed in open-endpoints, and those that no page asks for', () => {
  const answered = new Set<string>(areas.flatMap(({ keys }) => keys))
  const missing = Object.keys({ ...apiEndpoints, ...furtherEndpoints }).filter(key => !answered.has(key))
  expect([...listed('open-endpoints'), ...lines('unused-endpoints.txt')].sort()).toEqual(missing.sort())
})
