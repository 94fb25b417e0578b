/** Where in the app a merchant does something, as the pages show it; what they don't show is said too. */
import type { Abilities, Ability } from '../ability'
import { worth } from '../advice/worth'
import { appWays } from './app'
import { customerWays } from './customers'
import { explaining } from './explain'
import { goodsWays } from './goods'
import { helperWays } from './helpers'
import { moneyWays } from './money'
import { offerWays } from './offers'
import { orderWays } from './orders'
import { peopleWays } from './people'
import { shopWays } from './shop'

const all = { ...goodsWays, ...shopWays, ...orderWays, ...offerWays, ...moneyWays, ...customerWays, ...peopleWays, ...appWays, ...explaining, ...helperWays }

/** Who asks whether they should wants no way to do it. */
const WHETHER = /^\S{0,6}(?:要不要|该不该)(?!.{0,2}[钱费交])|划得来|划不划|划算|值不值|值得|值当|有没?有?必要|有意义|有用[吗不没]|能赚|好不好|你觉得|怎么样$|多少(?:才|比较)?(?:好|合适)/
const judged = (way: Ability): Ability => ({ ...way, answer: asked => (WHETHER.test(asked.words) && !/怎么(?!样)|哪里?|在哪/.test(asked.words) ? worth.worth : way).answer(asked) })

export const ways = {
  ...all,
  howCoupon: judged(all.howCoupon), howCard: judged(all.howCard), howRecharge: judged(all.howRecharge), howLetter: judged(all.howLetter), howDelivery: judged(all.howDelivery), howPlatforms: judged(all.howPlatforms),
  howHire: judged(all.howHire), noStaffTools: judged(all.noStaffTools), howRest: judged(all.howRest), howStart: judged(all.howStart), howShop: judged(all.howShop), howSecondShop: judged(all.howSecondShop),
} satisfies Abilities
