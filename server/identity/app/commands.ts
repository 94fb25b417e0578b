import { refuse } from '../../core/call'
import type { Commands } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { offerRelease } from './releases'

export default {
  release: {
    usage: '版本号 [forced]',
    does: '只在示例城市里：让App提示有新版本，看看是什么样子；forced 是必须更新',
    run(backend, version, forced) {
      if (!isSampleTown(backend.store)) refuse('只有示例城市能这样试。这里的手机会自己换上新版本，什么都不用做。')
      if (!version || !/^\d+(\.\d+)*$/.test(version)) refuse('哪个版本？请写版本号，例如 1.1.0')
      offerRelease(backend, version, { forced: forced === 'forced' })
      return `现在打开App的人会看到新版本 ${version}，直到城市重新启动。`
    },
  },
} satisfies Commands
