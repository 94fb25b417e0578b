import type { Commands } from '../../core/commands'
import { publish } from './publishing'

export default {
  'publish-reviews': {
    usage: '',
    does: 'the reviews that wait for approval are shown, and count from now on',
    run: backend => `Published reviews: ${publish(backend.store)}.`,
  },
} satisfies Commands
