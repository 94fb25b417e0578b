import { refuse } from '../../core/call'
import type { Commands } from '../../core/commands'
import { isSampleTown } from '../../core/sample'
import { offerRelease } from './releases'

export default {
  release: {
    usage: 'VERSION [forced]',
    does: 'apps that start from now on are offered a newer version, to try how that looks',
    run(backend, version, forced) {
      if (!isSampleTown(backend.store)) refuse('Only a sample town tries updates. Here phones take a new build by themselves, when the app starts next.')
      if (!version || !/^\d+(\.\d+)*$/.test(version)) refuse('Which version? Give a number such as 1.1.0.')
      offerRelease(backend, version, { forced: forced === 'forced' })
      return `Version ${version} is on offer until the backend stops.`
    },
  },
} satisfies Commands
