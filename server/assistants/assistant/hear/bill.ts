/** What is asked about the price of things, read once: what they come to, whether the money is enough, which costs less and by how much. */
import type { Fen } from '../../../../src/types/numbers'
import { inFen } from '../../../billing/money/amounts'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { usually } from '../../../tools/hearing/words'

export interface Bill {
  wants: {
    /** Which of them costs less. */
    comparison: boolean
    enough: boolean
    /** "够按几次", "一百块能烤几串": how many it buys. */
    many?: string
    sum: boolean
  }
  /** What they want to spend. */
  money?: Fen
  coupon?: { least: Fen; off: Fen }
  /** They have chosen all of it, and it belongs together. */
  isList?: boolean
  /** "卡里的钱够不够": what lies on their card there. */
  isOnCard: boolean
  /** "用了红包": they take off what the shop gives. */
  isOff: boolean
  /** "送到家要多少钱" */
  isBrought: boolean
  /** The terms of a shop are compared with it: "自带杯减3元". */
  text: string
}

const COMPARES = /哪[个样种][^ ]{0,4}(?:卖得|受欢迎|快|长|久)|哪[个样种家]?(?:更|要|些)?(?:便宜|贵|划算|省)|(?:便宜|划算|省钱?)[^ ]*还是|还是[^ ]*(?:便宜|划算|省)|比.*(?:便宜|省|贵|划算)|贵还是|划不划算|划算[吗么不]|[差省贵](?:了|出)?(?:多少|几[块元])/
const ENOUGH = /够|钱[^ ]*还能[^ ]几|[拿搞]得[下定]|得起|还?[能会]?剩|找(?:回|零|多少|几)|不超过?[^ ]* ?[^ ]*(?:行|可以|能)|[吃坐]几个?人|[块元]钱?能(?:不能)?[^ ]*[吃买喝点](?!几|多少|什么)/
const MANY = /(?:够|能|可以)[^ ]{0,4}(?:几|多少)([次回杯碗份个串斤顿])/
const SUM = /一共|总共|加起来|两样|都要|合计|多少钱|几块(?:钱|(?= |$))|[付要花](?:多少|几块)|什么价|怎么[买卖算](?!得|的)|大概[要得]?多少|多少(?= |$)/
/** Asks of what they paid, or adds to what was told before. */
const PAID = /^再来.*够|昨天|前天|(?<!晚)上[次回]|刚才|那[次回笔张]|[付花买扣]了|[吃喝用]掉|怎么只/
const MONEY = new RegExp(`(${NUMBER})(?:多)?(?:[块元](?![香肥]?皂|肉|饼|布|豆腐)|的?够|买得|以内|之内|以下)|(?:不超过?|预算|只有|带了?)(${NUMBER})(?!个|人|位|次)`)
const COUPON = new RegExp(`满(${NUMBER})[块元]?减(${NUMBER})`)

function moneyIn(text: string): Fen | undefined {
  const money = MONEY.exec(text.replace(COUPON, ''))?.slice(1).find(Boolean)
  return money ? inFen(numberOf(money)) : undefined
}

export function billIn(question: string): Bill | undefined {
  const text = usually(question).replace(/合算|划得来/g, '划算').replace(/好多(?=$| )/, '多少')
  const wants: Bill['wants'] = {
    comparison: COMPARES.test(text), enough: ENOUGH.test(text), many: MANY.exec(text)?.[1], sum: SUM.test(text),
  }
  if (PAID.test(text) || !wants.comparison && !wants.enough && !wants.sum && !wants.many) return undefined
  const [, least, off] = COUPON.exec(text) ?? []
  return {
    wants, text, money: moneyIn(text),
    coupon: off ? { least: inFen(numberOf(least)), off: inFen(numberOf(off)) } : undefined,
    isOnCard: /卡(?:里|的钱|上)/.test(text),
    isOff: !off && /[用领][了上掉张个]*[^ ]{0,4}[券红]|券[^ ]{0,3}[减抵后]/.test(text),
    isBrought: /送(?:到|货|上门|过[来去])/.test(text),
  }
}
