/** Newer versions of the app to try an update with. Phones without an installer get a sample in place of a real package. */
import { createHash } from 'node:crypto'
import type { VersionInfo } from '../../../src/types/version'
import { type Backend, type Call, refuse } from '../../core/call'

declare module '../../core/call' {
  interface Settings {
    /** The newest version of the app, when there is one to offer. */
    release?: VersionInfo
  }
}

const PACKAGE_SIZE = 4 * 1024 * 1024

const samplePackage = (version: string) => Buffer.alloc(PACKAGE_SIZE, `Vorlane ${version}\n`)

/** From now on every app that starts hears of this version. */
export function offerRelease({ settings }: Backend, version: string, { forced = false, kind = 'wgt' } = {}) {
  settings.release = {
    version,
    changelog: '这是用来试用更新流程的示例版本。',
    downloadUrl: `/media/releases/${version}.${kind}`,
    forceUpdate: forced,
    digest: createHash('sha256').update(samplePackage(version)).digest('hex'),
  }
}

export function sendPackage({ context, backend }: Call) {
  const [version] = context.req.param('name')!.split(/\.(?=\w+$)/)
  if (version !== backend.settings.release?.version) refuse('没有这个版本')
  return context.body(samplePackage(version), 200, { 'Content-Type': 'application/octet-stream', 'Content-Length': String(PACKAGE_SIZE) })
}
