import { yuanWords } from '../../billing/money/amounts'
import { mustMeanFormer, toldOfToday } from '../../billing/money/paid-by-hand'
import { type Commands, mustConfirm, shopNamed } from '../../core/commands'
import { dayOf } from '../../core/town-time'
import { plans, plansNoted, refundPlan, runningPlan, sellPlan, YEAR } from './plans'

const untilWhen = ({ name, createdAt }: { name: string; createdAt: string }) => `${name}，到 ${dayOf(Date.parse(createdAt) + YEAR)} 为止`

export default {
  plan: {
    usage: `店铺 ${Object.keys(plans).join('|')}`,
    does: '一家店向您买了一年的套餐；发展它的合伙人和员工得到分成',
    run(backend, shopName, name = '') {
      const { store } = backend
      const shop = shopNamed(backend, shopName)
      const before = plansNoted(store, shop.id)
      const running = runningPlan(store, shop.id)
      sellPlan(store, shop.id, name)
      const called = `${shop.id} ${shop.name}`
      const doubts = [shop.closed && '已经关店', running && `已经有${untilWhen(running)}`].filter(Boolean)
      if (doubts.length) mustConfirm(`${called} ${doubts.join('，')}。${toldOfToday(before)}`)
      return `已记下：${called} 买了一年的${name}，¥${yuanWords(plans[name])}。${toldOfToday(before)}记错了：npm run town -- refund-plan ${shop.id}`
    },
  },
  'refund-plan': {
    usage: '店铺',
    does: '一家店退掉最近买的套餐，或者您记错了；分成一起收回',
    run(backend, shopName) {
      const { store } = backend
      const shop = shopNamed(backend, shopName)
      const before = plansNoted(store, shop.id)
      const { name, amount, createdAt, wasShared } = refundPlan(store, shop.id)
      const called = `${shop.id} ${shop.name}`
      // Given twice it would take the one before, which was paid.
      if (before.at(-1)!.amount < 0) mustConfirm(`${called} 已经收回过一个套餐。这次要收回的是 ${dayOf(createdAt)} 的${name}（¥${yuanWords(amount)}）。`)
      else mustMeanFormer(`${called} 买${name}（¥${yuanWords(amount)}）`, createdAt)
      const left = runningPlan(store, shop.id)
      return [
        `已收回：${called} ${dayOf(createdAt)} 的${name}${wasShared ? '，合伙人的分成也收回了' : ''}。只是记错了，不用退钱；商户真的付过，才退给他 ¥${yuanWords(amount)}。`,
        left ? `它还有${untilWhen(left)}。` : `它现在没有套餐。收回错了：npm run town -- plan ${shop.id} ${name}`,
      ].join('')
    },
  },
} satisfies Commands
