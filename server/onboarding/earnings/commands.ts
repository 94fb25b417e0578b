import { type Commands, shopNamed } from '../../core/commands'
import { plans, refundPlan, sellPlan } from './plans'

export default {
  plan: {
    usage: `SHOP ${Object.keys(plans).join('|')}`,
    does: 'a shop buys a plan for a year; whoever won it earns by that',
    run(backend, shopName, name = '') {
      const shop = shopNamed(backend, shopName)
      sellPlan(backend.store, shop.id, name)
      return `${shop.name} has bought the plan ${name}.`
    },
  },
  'refund-plan': {
    usage: 'SHOP',
    does: 'a shop gets the price of its newest plan back, and what was earned by it is taken back',
    run(backend, shopName) {
      const shop = shopNamed(backend, shopName)
      return `${shop.name} has given back the plan ${refundPlan(backend.store, shop.id)}.`
    },
  },
} satisfies Commands
