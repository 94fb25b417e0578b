/** What the town does by itself while time passes: at the start, and every minute from then on. */
import { runCruises } from '../assistants/autopilot/rules'
import { followAll } from '../billing/wechat-pay'
import type { Backend } from '../core/call'
import { logFault } from '../core/faults'
import { clockOf, dayAfter, dayOf, MINUTE } from '../core/town-time'
import { forgetLeavers } from '../loyalty/members/leaving'
import { publishDue } from '../messaging/reviews/publishing'
import { forgetPapers } from '../onboarding/applications/forget'
import { renewMonthlySales } from '../sales/purchases/monthly'
import { finishRemovals } from '../tools/uploads/removal'

/** Shops write to their members when people are up. */
const MORNING = '09:00'
const lastMorning = () => clockOf() < MORNING ? dayAfter(dayOf(), -1) : dayOf()

/** Does what is due every minute, every day and every morning. Gives the function that stops it. */
export function letTimePass(backend: Backend): () => void {
  const { store, settings: { languageModel } } = backend
  let countedOn = ''
  let cruisedOn = ''
  const pass = () => {
    try {
      store.transaction(() => {
        publishDue(store)
        if (countedOn !== dayOf()) {
          renewMonthlySales(store)
          forgetPapers(backend)
          forgetLeavers(store)
          finishRemovals(backend)
        }
      })
      if (countedOn !== dayOf()) languageModel?.tellUsed(countedOn)
      countedOn = dayOf()
    } catch (error) {
      logFault('What the town does by itself:', error)
    }
    if (cruisedOn !== lastMorning()) runCruises(backend)
    cruisedOn = lastMorning()
    void followAll(backend)
  }
  pass()
  const timer = setInterval(pass, MINUTE)
  return () => {
    clearInterval(timer)
    languageModel?.tellUsed(countedOn)
  }
}
