/** What the town does by itself while time passes: at the start, and every minute from then on. */
import type { Backend } from './call'
import { renewMonthlySales } from './purchases/monthly'
import { publishDue } from './reviews/publishing'
import { dayOf } from './town-time'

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
