import type { Commands } from '../commands'
import { publishReviews } from '.'

export default {
  'publish-reviews': {
    usage: '',
    does: 'the reviews that wait for approval are shown, and count from now on',
    run: backend => `Published reviews: ${publishReviews(backend)}.`,
  },
} satisfies Commands
