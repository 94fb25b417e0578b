import { yuanWords } from '../../billing/money/amounts'
import { mustMeanAgain, mustMeanFormer, toldOfToday } from '../../billing/money/paid-by-hand'
import { type Commands, mustConfirm, shopNamed } from '../../core/commands'
import { dayOf } from '../../core/town-time'
import { plans, plansBought, plansRefunded, refundPlan, runningPlan, sellPlan, YEAR } from './plans'

export default {
  plan: {
    usage: `SHOP ${Object.keys(plans).join('|')}`,
    does: 'a shop buys a plan for a year; whoever won it earns by that',
    run(backend, shopName, name = '') {
      const { store } = backend
      const shop = shopNamed(backend, shopName)
      const before = plansBought(store, shop.id)
      const running = runningPlan(store, shop.id)
      sellPlan(store, shop.id, name)
      const called = `${shop.id} ${shop.name}`
      const doubts = [shop.closed && 'is closed', running && `has the plan ${running.name} until ${dayOf(Date.parse(running.createdAt) + YEAR)}`].filter(Boolean)
      if (doubts.length) mustConfirm(`${called} ${doubts.join(', and ')}.${toldOfToday(before)}`)
      return `${called} has bought the plan ${name} for ¥${yuanWords(plans[name])}.${toldOfToday(before)}`
    },
  },
  'refund-plan': {
    usage: 'SHOP',
    does: 'a shop gets the price of its newest plan back, and what was earned by it is taken back',
    run(backend, shopName) {
      const { store } = backend
      const shop = shopNamed(backend, shopName)
      const before = plansRefunded(store, shop.id)
      const { name, amount, createdAt } = refundPlan(store, shop.id)
      const called = `${shop.id} ${shop.name}`
      mustMeanAgain(called, before)
      mustMeanFormer(`${called} bought the plan ${name} for ¥${yuanWords(amount)}`, createdAt)
      return `${called} has given back the plan ${name} that it bought on ${dayOf(createdAt)} for ¥${yuanWords(amount)}.${toldOfToday(before)}`
    },
  },
} satisfies Commands
