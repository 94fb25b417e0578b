/** How a newer version comes while the town goes on, tried in a source of two files, with an npm that installs nothing. */
import { execFile, execFileSync } from 'node:child_process'
import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

let folder: string, town: string, origin: string
const at = (place: string, file: string) => readFileSync(join(place, file), 'utf8')
const git = (place: string, ...words: string[]) => execFileSync('git', ['-c', 'user.name=a', '-c', 'user.email=a', ...words], { cwd: place, encoding: 'utf8', stdio: 'pipe' }).trim()
const locked = (packages: object) => JSON.stringify({ packages: { '': {}, ...packages } })

function publish(files: Record<string, string>) {
  for (const [name, text] of Object.entries(files)) writeFileSync(join(origin, name), text)
  git(origin, 'add', '--all')
  git(origin, 'commit', '--quiet', '--message', 'newer')
}

/** Takes the place of a program for those who update; `$real` is the program itself. */
function standIn(program: string, script: string) {
  const real = execFileSync('which', [program], { encoding: 'utf8' }).trim()
  writeFileSync(join(folder, 'bin', program), `#!/bin/sh\nreal=${real}\n${script}\n`)
  chmodSync(join(folder, 'bin', program), 0o755)
}

const run = (...words: string[]) => new Promise<string>(resolve => {
  execFile(process.execPath, words, { cwd: town, env: { ...process.env, PATH: join(folder, 'bin') + delimiter + process.env.PATH } }, (error, said, told) => resolve(`${told}${said}${error?.signal ?? ''}`))
})
const update = () => run(resolve('scripts/update.mjs'))
/** What a start does before it loads anything. */
const begin = () => run('--input-type=module', '--eval', `import { finishUpdate, installPackages } from '${resolve('scripts/versions.mjs')}'; finishUpdate(); installPackages()`)

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'update-'))
  ;[origin, town] = [join(folder, 'origin'), join(folder, 'town')]
  for (const place of [origin, join(folder, 'bin')]) mkdirSync(place)
  git(origin, 'init', '--quiet')
  publish({ '.gitignore': 'node_modules*', '.npmrc': '', 'package.json': '{}', 'package-lock.json': locked({}), 'a.txt': 'a\n'.repeat(9), 'b.txt': 'b\n' })
  git(folder, 'clone', '--quiet', origin, town)
  mkdirSync(join(town, 'node_modules'))
  writeFileSync(join(town, 'node_modules/.package-lock.json'), locked({}))
})
afterEach(() => rmSync(folder, { recursive: true }))

test.each([['the next update', update], ['the next start', begin]])('where an update is killed while git writes, %s finishes it, and keeps what the operator has changed', async (_, finish) => {
  publish({ 'a.txt': `${'a\n'.repeat(8)}new\n`, 'b.txt': 'new\n', 'c.txt': 'new\n' })
  writeFileSync(join(town, 'a.txt'), `own\n${'a\n'.repeat(8)}`)
  standIn('git', `case "$*" in *--hard*) if mkdir ${folder}/once; then touch .git/index.lock; echo half > c.txt; rm b.txt; kill -9 $PPID; exit; fi; esac; exec $real "$@"`)
  expect(await update()).toBe('SIGKILL')
  expect(existsSync(join(town, 'b.txt'))).toBe(false)

  await finish()
  expect(['a.txt', 'b.txt', 'c.txt'].map(file => at(town, file))).toEqual([`own\n${'a\n'.repeat(7)}new\n`, 'new\n', 'new\n'])
  expect(git(town, 'status', '--short')).toBe('M a.txt')
  expect(await update()).toMatch(/^最新版本准备好了/)
})

test('where the operator and a new version have changed the same, also by hand, the version’s own stands, and theirs is told', async () => {
  for (const take of [update, () => { git(town, 'pull', '--quiet', '--autostash'); return begin() }]) {
    writeFileSync(join(town, 'a.txt'), 'own\n')
    writeFileSync(join(town, 'b.txt'), 'also own\n')
    publish({ 'a.txt': `new ${Math.random()}\n` })
    expect(await take()).toMatch(/a.txt 现在和新版本一样/)
    expect(at(town, 'a.txt')).toBe(at(origin, 'a.txt'))
    expect(at(town, 'b.txt')).toBe('also own\n')
    expect(at(town, 'changed.txt')).toContain('\n+own\n')
  }
})

test('two updates at once install the packages once, and the town takes them with its next start; without a network nothing changes', async () => {
  publish({ 'package-lock.json': locked({ 'node_modules/a': { version: '1' } }) })
  standIn('npm', 'exit 1')
  expect(await update()).toMatch(/没有重启，城市照常运行。\n$/)
  expect(git(town, 'status', '--short', '--branch')).not.toContain('ahead')
  expect(at(town, 'package-lock.json')).toBe(locked({}))

  standIn('npm', `mkdir ${folder}/once || exit 1; sleep 1; mkdir -p node_modules/onnxruntime-node/bin; cp package-lock.json node_modules/.package-lock.json`)
  const told = await Promise.all([update(), update()])
  expect(told.map(words => words.endsWith('最新版本准备好了，重启以后要等几分钟。\n'))).toEqual([true, true])
  expect(at(town, 'node_modules/.package-lock.json')).toBe(locked({}))
  await begin()
  expect(at(town, 'node_modules/.package-lock.json')).toBe(at(origin, 'package-lock.json'))
  expect(existsSync(join(town, 'node_modules.coming'))).toBe(false)
})
