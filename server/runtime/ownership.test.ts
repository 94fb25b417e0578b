/** An area's tables are its own: what others change of them has a name there, such as `describeShop` in shops/changes.ts. */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Who else looks after a table, beside the area that holds it. */
const keepers: Record<string, string[]> = {
  // Logins stand together in accounts; whose they are lets them in.
  merchants: ['applications', 'partners'], staff: ['staff', 'invites'], partners: ['partners'], employees: ['team', 'partners'],
  products: ['product-editing', 'full-text', 'coupons', 'purchases'],
  entryApplications: ['partners'],
  answers: ['answer.ts'],
}

test('nobody writes another area’s table', () => {
  // A sample tells how the town began, whoever's tables that takes; an account that is deleted goes out of all of them.
  const sources = readdirSync('server', { recursive: true, encoding: 'utf8' }).filter(file => /\.ts$/.test(file) && !/sample|\.test\.|runtime\/leaving\//.test(file))
    .map(file => ({ file, folder: file.split('/')[1], text: readFileSync(`server/${file}`, 'utf8') }))
  const owners = new Map(sources.filter(({ file }) => file.endsWith('/tables.ts'))
    .flatMap(({ folder, text }) => [...text.matchAll(/^export const (\w+) = table\(/gm)].map(([, table]) => [table, folder])))
  const strangers = sources.flatMap(({ file, folder, text }) => [...text.matchAll(/\b(?:store|db)\.(?:add|addOnce|change|remove|insert|update|delete)\(\s*(\w+)/g)]
    .filter(([, table]) => owners.has(table) && ![owners.get(table), ...keepers[table] ?? []].includes(folder))
    .map(([, table]) => `${file} writes ${table}`))
  expect(owners.size).toBeGreaterThan(50)
  expect(strangers).toEqual([])
})
