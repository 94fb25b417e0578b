/** Brings the newest version, for the next start. The town runs on meanwhile, and can begin again at any moment: its source changes last, once the packages that the new one needs lie ready. */
import { becomeOwner } from './town-folder.mjs'
import { alone, bring, fetchPackages, git, settle } from './versions.mjs'

becomeOwner()
process.on('exit', code => console.log(code ? '没有重启，城市照常运行。' : '最新版本准备好了，重启以后要等几分钟。'))
alone(() => {
  settle()
  git(['fetch', '--quiet'])
  if (!fetchPackages(file => git(['show', `@{upstream}:${file}`])) || !bring('@{upstream}')) process.exit(1)
})
