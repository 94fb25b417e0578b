/** Tells the running backend to make something happen in its town. */
import { resolve } from 'node:path'
import { tellTown } from './setup.mjs'
import { loadSettings, townFolder } from './town-folder.mjs'

loadSettings()
const reply = await tellTown(process.argv.slice(2))
if (!reply) {
  console.error(`没有执行：城市还在启动，或者没有在运行。刚启动的话，请等几分钟再试；不然就启动它：systemctl start vorlane（没有装成服务时用 npm start）
城市的文件夹是 ${resolve(townFolder())}。不是这一个，就在 .env 里写明，例如 DATA=/mnt/town`)
  process.exit(1)
}
const text = await reply.text()
// What goes into a file is an answer, never the reason why there is none.
if (reply.ok) console.log(text)
else console.error(`没有执行：${text}`)
process.exit(reply.ok ? 0 : 1)
