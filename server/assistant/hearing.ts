/** What the assistant hears: which of its abilities somebody wants. */
import { urgent } from '../hearing/danger'
import { type Hearable, Listener } from '../hearing/listener'
import { type Ability, inDanger } from './abilities/ability'
import { elsewhere } from './abilities/elsewhere'
import { ownThings } from './abilities/own'
import { talk } from './abilities/talk'
import { town, type TownWish } from './abilities/town'
import { ways } from './abilities/ways'
import { amenities, facts, orders } from './conditions'
import { wordsFor } from './needs'

const said = { ...ownThings, ...ways, ...elsewhere, ...talk, urgent: { ...urgent, answer: () => inDanger(urgent) } }
export const abilities: Record<AbilityName, Ability> = said

export type AbilityName = keyof typeof said
export type Wish = AbilityName | TownWish

/** An ability or a subject of the town, with the questions that mean it. */
export const meantBy = (wish: Wish): Hearable => ({ ...said, ...town })[wish]

export const isOfTown = (wish: Wish): wish is TownWish => wish in town
export const isHisOwn = (wish: Wish) => wish in ownThings
/** Said in passing: who names a thing as well wants the thing. */
export const isTalk = (wish: Wish) => wish in talk

/** Speaks of what he has, has booked or has bought: "我那张鸡汤券", "上次买的花", "改到下午". */
const HIS = new RegExp([
  '我(?:的|那|们?有没有|名下|手[里上])[^ ]{0,8}(?:卡|券|红包|单|预约|积分|余额|零钱)', '[那这](?:张|个)[^ ]{0,6}(?:卡|券|红包|订单|预约)', '卡里',
  '(?:我(?!说|问|是)|上次|上回|昨天|前天|前几天|那天|刚才|刚刚|刚)[^想要没找 ]{0,12}?(?:订|约|买|付|领|办|充|下单|(?<![\\d一二两三四五六七八九十])点(?=[了过的])|剪|做|洗|修|吃|喝|(?<!天)花|去|落|忘|搬(?!来)|按|染|烫|装)[^想要 ]{0,3}?(?:的|了|过|完|好)',
  '(?:订|约|预约|预订|买|领|办|充)(?:好)?的', '(?:剪|修|做|洗|装|染|烫|搬|收到|买|送)(?:完|好了|回来|回去)[^ ]{0,8}(?:不|坏|掉|又|发现|觉得|怎么)', '改[到成期]|改个?时间|去不了|取消|晚点[来到]|早点[来到]|[早晚]一?个?小时[来到]', '上次|上回', '把我的?[^ ]{1,6}(?:弄|打|搞|摔|刮|洗|剪|修)',
].join('|'))

export const residents = new Listener<Wish>({ ...said, ...town }, [
  ['thing', wordsFor('thing')], ['broad', wordsFor('broad')], ['fact', facts.words], ['condition', [...orders.words, ...amenities.words]],
], [['his', HIS]])
