/** What the town does by itself while time passes: at the start, and every minute from then on. */
import type { Backend } from '../core/call'
import { dayOf } from '../core/town-time'
import { publishDue } from '../messaging/reviews/publishing'
import { renewMonthlySales } from '../sales/purchases/monthly'

const MINUTE = 60_000

/** Gives the way to end it. */
export function letTimePass({ store }: Backend): () => void {
  let countedOn = ''
  const pass = () => {
    try {
      store.transaction(() => {
        publishDue(store)
        if (countedOn !== dayOf()) renewMonthlySales(store)
      })
      countedOn = dayOf()
    } catch (error) {
      console.error('What the town does by itself:', error)
    }
  }
  pass()
  const timer = setInterval(pass, MINUTE)
  return () => clearInterval(timer)
}
