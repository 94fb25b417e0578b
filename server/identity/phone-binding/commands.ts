import { refuse } from '../../core/call'
import type { Commands } from '../../core/commands'
import { smsCodes } from './tables'

export default {
  sms: {
    usage: 'PHONE',
    does: 'shows the code that was sent to this number last',
    run({ store }, phone = '') {
      const sent = store.first(smsCodes, { phone }, '-id') ?? refuse(`Nothing was sent to "${phone}".`)
      return `The code for ${phone} is ${sent.code}.`
    },
  },
} satisfies Commands
