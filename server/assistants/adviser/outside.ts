/** What no record of the shop can answer. It is said who knows it. */
import { answer } from '../assistant/answer'
import { districtOf } from '../assistant/asker'
import { newConversation } from '../assistant/conversations'
import { townOf } from '../assistant/find/town'
import type { Abilities } from './ability'
import { says } from './fixed'
import { missing } from './missing'
import type { Question } from './question'

const MOST = 2

/** What the town has, the residents' assistant knows. */
function tellTown({ store, shop, words }: Question): string {
  const { latitude, longitude } = shop
  const place = latitude && longitude ? { latitude, longitude } : undefined
  const { shops = [], services = [] } = answer({ store, town: townOf(store), now: new Date(), place, district: districtOf(shop), offers: [] }, words, newConversation())
  const found = [
    ...shops.filter(({ id, phone }) => id !== shop.id && phone).map(({ name, phone, hours }) => `${name}（电话${phone}${hours ? `，${hours}` : ''}）`),
    ...services.map(({ title, contactName, contactPhone }) => `街坊${contactName}（${title}${contactPhone && `，电话${contactPhone}`}）`),
  ].slice(0, MOST)
  return found.length ? `可以找${found.join('，或者')}。` : '镇上登记的店里没有合适的。可以在社区发个帖子问问街坊。'
}

const whoKnows = says({
  隔壁老板姓什么: '这个我帮不上，店里的记录没有，我也不乱猜。可以在社区发个帖子问问街坊。',
  东西被偷了: '这要找警察：打110。',
  腰疼贴什么膏药: '身体的事我不敢乱说，问医生；急得很打120。',
  今天天气怎么样: '天气我看不到，手机自带的天气里有。要按平时的客流备货，可以问我“明天要备多少”。',
  员工要涨工资: '工资、用工和社保的规矩，打12333问。',
  房租涨了怎么办: '这要问懂法的人：打12348，有律师解答，不收钱。',
  消防检查要准备什么: '这归政府部门管：打12345，会告诉你找哪一个。',
  供应商电话: '别家的价钱、行情和供货商我都看不到。你自己店里哪样卖得好，可以问我。',
})

/** Heard so that they aren't taken for something else: to these they say that they can't, and where else to ask. */
export const outside = {
  townService: { answer: tellTown },
  outside: whoKnows,
  ...missing,
} satisfies Abilities
