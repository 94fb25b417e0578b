/** The phone's own line may be good while the town is updated, or out of reach. */
import { NETWORK_RETURNED } from '@/platform/app'
import { emit } from '@/platform/events'
import { type HttpReply, request } from '@/platform/request'
import { apiEndpoints } from '@/shared/endpoints'
import { appConfig } from '@/utils/config'

const EVERY = 5000
let isAway = false

/** What a server in between says of one that doesn't answer, and the town itself while it opens. */
const isOut = ({ statusCode }: HttpReply<unknown>) => statusCode >= 502 && statusCode <= 504

/** Gives the reply as it comes. Where none does, the town is asked until it answers; then all that waits for the network goes on. */
export async function noticingOutage<Data>(call: Promise<HttpReply<Data>>): Promise<HttpReply<Data>> {
  try {
    const reply = await call
    if (isOut(reply)) askAgainLater()
    return reply
  } catch (error) {
    askAgainLater()
    throw error
  }
}

function askAgainLater() {
  if (isAway) return
  isAway = true
  setTimeout(async () => {
    // Nobody is named: this is no report.
    const isThere = await request({ url: appConfig.apiBaseUrl + apiEndpoints.checkVersion, timeout: EVERY }).then(reply => !isOut(reply), () => false)
    isAway = false
    if (isThere) emit(NETWORK_RETURNED)
    else askAgainLater()
  }, EVERY)
}
