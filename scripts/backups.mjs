/** Backs the town up, or restores a backup. `copy` and `put-back` are their names of old, which stand in operators' timers. */
import { existsSync, readdirSync, statSync } from 'node:fs'
import { resolve } from 'node:path'
import { load, tellTown } from './setup.mjs'
import { giveToOwner, loadSettings, townFolder } from './town-folder.mjs'
import { hasPackages } from './versions.mjs'

loadSettings()
const [how, named] = process.argv.slice(2)
// A backup may be named as `ls copies` shows it.
const copy = `copies/${named}`
const folder = how === 'restore' && existsSync(copy) ? copy : named ?? 'copies'
const written = [townFolder()]
if (!existsSync(folder) || !named) written.push(folder)
giveToOwner(written)

if (!hasPackages()) {
  console.error('没有执行：软件包还没有装好。请启动城市，等几分钟再试：systemctl start vorlane')
  process.exit(1)
}
const { backUp, madeAt, restore, TO_DO } = await load('runtime/backups.ts')
const { settings } = await load('core/settings.ts')
const { secretKeptIn } = await load('identity/accounts/secret.ts')
const { StartupError } = await load('core/startup-error.ts')

try {
  const { dataFolder, secret } = settings()
  const place = resolve(dataFolder)
  if (how === 'backup') {
    const backup = backUp(dataFolder, folder)
    written.push(backup)
    console.log(`${place} 里的城市已备份到 ${backup}。`)
    if (!await tellTown([])) console.error('那里没有正在运行的城市。它只是停着的话，备份是好的；您的城市在别处的话，这不是它的备份：请在 .env 里写上它的文件夹，例如 DATA=/mnt/town，再备份一次。')
    if (named && statSync(backup).dev === statSync(dataFolder).dev) console.error(`${folder} 和城市在同一个磁盘上，磁盘坏了就一起丢失。它应该是别的磁盘的话，那个磁盘没有挂载。`)
    if (!secretKeptIn(backup)) console.log('请另外保管设置 TOKEN_SECRET：它不在备份里，没有它，身份证号和银行卡号就丢失了。')
  } else {
    const { at, noteLost } = await load('runtime/lost-since.ts')
    let toDo
    const { backup, before } = restore(folder, dataFolder, restored => { toDo = noteLost(restored, dataFolder, secret ?? secretKeptIn(dataFolder)) })
    console.log(`${place} 里的城市恢复成了 ${at(madeAt(backup))} 的备份（${backup}）。`)
    if (readdirSync(before).length) console.log(`恢复错了：停止城市，再执行 npm run restore -- ${before}`)
    if (toDo) console.log(`${toDo}\n这些也写在 ${dataFolder}/${TO_DO} 里，全部做完以后请删掉它：rm ${dataFolder}/${TO_DO}`)
    else console.log('备份以后没有要重新做的事。')
    if (!secretKeptIn(dataFolder)) console.log('备份里没有城市的密钥：请用和以前一样的设置 TOKEN_SECRET 启动，否则身份证号和银行卡号是空的。')
  }
} catch (error) {
  // Other faults may come in the middle of it.
  console.error(error instanceof StartupError ? `没有执行：${error.message}` : error.message)
  process.exit(1)
}
