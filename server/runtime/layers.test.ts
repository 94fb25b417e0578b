/** The layers lie on each other: each calls what lies below it. Any table may be read; samples and migrations tell how things came to be. */
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'

/** From the top to the ground. */
const layers = ['runtime', 'assistants', 'back-office', 'messaging', 'loyalty', 'sales', 'promotion', 'onboarding', 'identity', 'catalog', 'billing', 'tools', 'core']
/** Who calls upwards all the same. */
const known = [
  'applications → member-tags', 'applications → notices', 'redpackets → notices', 'cards → notices', 'applications → operator-notices', 'partners → operator-notices', 'settlement → operator-notices', 'shops → offers', 'uploads → applications', 'health → customers',
  // Whether somebody is known to a shop, its list of members tells.
  'relations → members', 'redpackets → members', 'payments → members', 'write-offs → members', 'phone-binding → members',
  // The operator hears which coupons stay behind when two accounts are joined.
  'phone-binding → coupons',
  // A login's reply holds the partner's profile; a purchase has others recalculate.
  'accounts → partners', 'purchases → members',
  // What people look for is a kind of shop.
  'hearing → shops',
]

test('nobody calls a layer above its own', () => {
  const files = readdirSync('server', { recursive: true, encoding: 'utf8' }).filter(file => /\/.*\.ts$/.test(file) && !/sample|\.test\.|\/(migrations|adds-up)\.ts/.test(file))
  const up = files.flatMap(file => [...readFileSync('server/' + file, 'utf8').matchAll(/^import [^']*'(\.[^']+)'/gm)].flatMap(([, path]) => {
    const [from, to] = [file, posix.join(posix.dirname(file), path)].map(place => place.split('/'))
    return !path.endsWith('/tables') && layers.includes(to[0]) && layers.indexOf(to[0]) < layers.indexOf(from[0]) ? [from[1] + ' → ' + to[1]] : []
  }))
  expect([...new Set(up)].sort()).toEqual(known.sort())
})

test('no two areas bear one name', () => {
  const areas = layers.flatMap(layer => readdirSync('server/' + layer, { withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ name }) => name))
  expect(areas.filter((name, at) => areas.indexOf(name) !== at)).toEqual([])
})
