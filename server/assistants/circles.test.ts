import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'

const folders = ['server/assistants', 'server/tools/hearing']
const files = folders.flatMap(folder => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => posix.join(folder, file))).filter(file => /(?<!\.test)\.ts$/.test(file))
const imported = (file: string) => [...readFileSync(file, 'utf8').matchAll(/^(?:import|export) [^']*? from '(\.[^']+)'/gm)]
  .map(([, path]) => posix.join(posix.dirname(file), path)).map(path => existsSync(`${path}.ts`) ? `${path}.ts` : `${path}/index.ts`)
  .filter(path => files.includes(path))

test('no file here needs itself by way of others, not even for a type', () => {
  let left = new Map(files.map(file => [file, imported(file)]))
  for (let before = 0; before !== left.size;) {
    before = left.size
    left = new Map([...left].filter(([, needed]) => needed.some(file => left.has(file))))
  }
  expect([...left.keys()]).toEqual([])
})
