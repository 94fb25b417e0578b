/** What to do when others take less, copy, or take customers away. */
import type { Abilities } from '../ability'
import { says } from '../fixed'
import { filled } from '../fixed/filled'
import type { Question } from '../question'
import { hasOffer, judgeOffer } from './offers'
import { judgeBeside } from './pricing'

/**
 * The parts in braces are questions put to the shop's records, so this text must pass through
 * filled before it is told.
 */
const KEEP = '先别跟着降价。{近7天比前7天收款多多少}他们拼便宜，你守住老客：把{招牌}做成招牌，给常来的会员发一张这两周能用的券，客人自然会比。'

/**
 * Goes from the particular to the general: a comparison of prices first, then the reckoning of a
 * named offer, then KEEP. The ?? moves on only at null or undefined.
 */
const standUp = (asked: Question): string | undefined =>
  judgeBeside(asked) ?? (hasOffer(asked.words) ? `先别急着跟，算一笔账：${judgeOffer(asked)}` : filled(asked, KEEP))

export const rivalry = {
  rivals: says({
    隔壁降价抢客人怎么办: standUp,
    他家抄我的招牌: '先拍照留证据。店名或招牌注册过商标的，可以向当地市场监管所投诉（12315）；没注册就趁早去注册。照片被偷用，截图发给帮你入驻的合伙人。菜单和点子拦不住，你有老客，他抄不走。',
    同行挖我的客人: '客人和师傅都留得住才算你的。老客：加成会员，给他一张两周内能用的券。师傅：先问他缺什么，钱、时间还是面子，能给的早点给。别到门口去吵，吵架的店没人进。',
    网上卖得比我进价还便宜: '别和网上比价钱，比它做不到的：马上能拿走、能试、坏了当天换。东西贵的那几样不压货，让客人先订；多卖要人动手的，比如安装、修改、搭配。',
    别的店在搞什么活动: '别家的生意我看不到。他们公开的价钱和券，你回到居民首页，搜店名点进去就能看。',
  }),
} satisfies Abilities
