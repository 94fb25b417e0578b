/** What the assistant knows of its own questions, for whoever makes whole what is half said. */
import { distanceBetween } from '../../../../src/shared/format'
import { vocabulary } from '../../../tools/hearing/needs'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import { type Part, SPENDS } from '../../talk/parts'
import { toldIn } from '../../talk/told'
import type { Ears } from '../../talk/whole'
import type { Asker } from '../asker'
import { shopsNamed } from './names'
import { residents } from './wishes'

/** Words for what anything may have: they name no subject. */
const ANYTHINGS = /^(?:附近|周边|关门|开门|钱|名字|电话|手机号?|价格?|价钱|地址|师傅|老师|阿姨|老板|队|数量|次数|个?人|家|东西|时候|时间|办法|车|位子?|优惠券?|券)$/
const CHAT = ['thanks', 'greeting', 'bye', 'praise']
/** "推拿那张还有多少" */
const POINTS = /那[张次笔单]/
/** "来碗粉", "想喝咖啡", "李姐电话给我一下" */
const WANTS = /(?<!不)(?:想|要)[吃喝买找去看订学做换玩修洗剪]|给我|[帮替]我?|^(?:去|来|找|买|订|领|点|换|那?就?要)(?!能)|(?:找|订|领|来|买)[个点一碗杯份张]|^[^，,]{1,9}(?:的|[家个])$|^[^我是不，,]{2,6}$/
const SURE = 0.8

export function earsOf({ town, place }: Asker): Ears {
  const shop = (name: string) => town.shops.find(one => one.name === name)
  const names = (text: string): Part[] => {
    const shops = shopsNamed(town, text).map(({ called }) => ({ kind: 'shop', called, at: text.indexOf(called) }))
    const rest = shops.reduce((left, { called }) => left.replace(called, '＊'.repeat(called.length)), text)
    const people = town.services.filter(({ contactName }) => contactName.length > 1 && rest.includes(contactName)).map(({ contactName: called }) => ({ kind: 'person', called, at: rest.indexOf(called) }))
    // "换把锁" are two words of one thing.
    const things = vocabulary().in(wordsIn(rest.replace(SPENDS, '＊'))).filter(({ word }) => !ANYTHINGS.test(word) && (word.length > 1 || isNoun(word))).reduce<string[]>((all, { word }) => rest.includes(`${all.at(-1)}${word}`) ? [...all.slice(0, -1), `${all.at(-1)}${word}`] : [...all, word], [])
      .map(called => ({ kind: 'thing', called, at: rest.indexOf(called) }))
    // What no list of needs knows is a thing all the same: 药店.
    const nouns = things.length ? [] : wordsIn(rest).filter(word => word.length > 1 && isNoun(word) && !ANYTHINGS.test(word)).map(called => ({ kind: 'thing', called, at: rest.indexOf(called) }))
    return [...shops, ...people.slice(0, 1), ...things, ...nouns].filter(({ at }) => at >= 0)
  }
  /** Shops and neighbours as they stand in it, else what it lists. */
  const told = (answer: string): string[] => {
    const list = toldIn(answer)
    const called = [...town.shops.map(({ name }) => name), ...new Set(town.services.map(({ contactName }) => contactName))].filter(name => name.length > 1 && answer.includes(name)).sort((a, b) => answer.indexOf(a) - answer.indexOf(b))
    return list.length > 1 && answer.includes('\n· ') || !called.length ? list : called
  }
  return {
    names, told,
    which: (all, how) => how === '近' && place ? all.filter(shop).sort((a, b) => distanceBetween(place, shop(a)!) - distanceBetween(place, shop(b)!))[0] : undefined,
    hasSubject: text => !POINTS.test(text) && names(text).some(({ called }) => !ANYTHINGS.test(called)) || !POINTS.test(text) && wordsIn(plainly(text).replace(SPENDS, ' ')).some(word => isNoun(word) && !ANYTHINGS.test(word)),
    isOfAnswer: () => false,
    wants: text => WANTS.test(text),
    isChat: text => { const [{ name, sure }] = residents.hear(text).wishes; return CHAT.includes(name) && sure >= SURE },
  }
}
