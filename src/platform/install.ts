/** Packages of the app. A browser installs none: panels ask how it ends. */
import { simulate } from './simulation'

const facts = (name: string, file: Blob) => ({ 文件: name, 大小: `${(file.size / 1024 / 1024).toFixed(1)} MB` })

/** Puts new resources in place of the app's own, which count from its next start. Fails with a text. */
export async function installHotUpdate(file: Blob): Promise<void> {
  const outcome = await simulate('安装热更新包', { installed: '安装成功', damaged: '安装包已损坏' }, 'damaged', facts('update.wgt', file))
  if (outcome === 'damaged') throw '安装包已损坏'
}

/** Hands a package of the whole app to the phone's installer, which asks the user. Fails with a text. */
export async function openInstaller(file: Blob): Promise<void> {
  const outcome = await simulate('系统安装程序', { opened: '打开安装界面', forbidden: '不允许安装' }, 'forbidden', facts('update.apk', file))
  if (outcome === 'forbidden') throw '系统不允许安装应用'
}

export function restartApp() {
  location.reload()
}
