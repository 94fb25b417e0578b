/** Packages of the app. A browser installs none: panels ask how it ends, and the app goes by the new version from its next start. */
import { simulate } from './simulation'
import { setInstalledVersion } from './system'

const facts = (name: string, file: Blob) => ({ 文件: name, 大小: `${(file.size / 1024 / 1024).toFixed(1)} MB` })

/** Puts new resources in place of the app's own. Fails with a text. */
export async function installHotUpdate(file: Blob, version: string): Promise<void> {
  const outcome = await simulate('安装热更新包', { installed: '安装成功', damaged: '安装包已损坏' }, 'damaged', facts('update.wgt', file))
  if (outcome === 'damaged') throw '安装包已损坏'
  setInstalledVersion(version)
}

/** Hands a package of the whole app to the phone's installer, which asks the user and starts the new app. Fails with a text. */
export async function openInstaller(file: Blob, version: string): Promise<void> {
  const outcome = await simulate('系统安装程序', { installed: '安装', cancelled: '取消', forbidden: '不允许安装' }, 'cancelled', facts('update.apk', file))
  if (outcome === 'forbidden') throw '系统不允许安装应用'
  if (outcome === 'cancelled') return
  setInstalledVersion(version)
  restartApp()
}

export function restartApp() {
  location.reload()
}
