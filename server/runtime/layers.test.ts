/** The wings stand in floors: each calls what lies below it. Any table may be read; samples and steps tell how things came to be. */
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'

/** From the top to the ground. */
const wings = ['runtime', 'assistants', 'back-office', 'messaging', 'loyalty', 'sales', 'promotion', 'onboarding', 'identity', 'catalog', 'billing', 'tools', 'core']
/** Who calls upwards all the same. */
const known = [
  'applications → member-tags', 'applications → notices', 'shops → offers', 'uploads → applications', 'health → customers',
  // Whether somebody is known to a shop, its list of members tells.
  'relations → members', 'redpackets → members', 'payments → members', 'write-offs → members', 'phone-binding → members',
  // What somebody did goes with him, or has others reckon anew.
  'accounts → coupons', 'accounts → purchases', 'accounts → partners', 'purchases → members', 'purchases → invites',
]

test('nobody calls a wing above his own', () => {
  const files = readdirSync('server', { recursive: true, encoding: 'utf8' }).filter(file => /\/.*\.ts$/.test(file) && !/sample|\.test\.|\/(steps|adds-up)\.ts/.test(file))
  const up = files.flatMap(file => [...readFileSync('server/' + file, 'utf8').matchAll(/^import (?!type ).*'(\.[^']+)'/gm)].flatMap(([, path]) => {
    const [from, to] = [file, posix.join(posix.dirname(file), path)].map(place => place.split('/'))
    return !path.endsWith('/tables') && wings.includes(to[0]) && wings.indexOf(to[0]) < wings.indexOf(from[0]) ? [from[1] + ' → ' + to[1]] : []
  }))
  expect([...new Set(up)].sort()).toEqual(known.sort())
})

test('no two areas bear one name', () => {
  const areas = wings.flatMap(wing => readdirSync('server/' + wing, { withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ name }) => name))
  expect(areas.filter((name, at) => areas.indexOf(name) !== at)).toEqual([])
})
