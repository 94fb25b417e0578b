/** What merchants say besides. */
import { plainly } from '../../tools/hearing/words'
import { tellTime } from '../assistant/abilities/clock'
import { type Abilities, money } from './ability'
import { says } from './fixed'
import { daysMeant, type Question, whenText } from './question'
import { breakEven } from './sums'
import { paidOn } from './tables/takings'

export const CANT = '这个我答不上来。店里的收款、会员、商品、券、预订和评价可以问我，App里什么在哪里、怎么弄也可以。'

/** What came in is known, what it cost isn't. */
function tellTakings(asked: Question): string {
  const days = daysMeant(asked, '近30天')
  return `${whenText(asked, days)}收款${money(paidOn(asked, days).takings)}。成本、房租、工资和税本店的记录里没有，所以算不出赚还是亏：从这个数里减掉它们，剩下的就是赚的。告诉我一份的成本和卖价，我能算每份赚多少。`
}

export const talk = {
  hello: says({
    你好: '在的，想了解店里的哪一块？',
  }),
  thanks: says({
    谢谢: '不客气，随时问我。',
    '打烊 明儿见': '辛苦了，早点休息，明天见！',
  }),
  who: says({
    你是谁: '我是本店的AI助手，按规则查本店的记录：营业额、会员、会员卡、商品、优惠券、预订、评价；也能告诉你功能在哪里，生意不好时出出主意。',
    我不识字你能念给我听吗: '我只能写字。不想打字，点输入框左边的话筒，按住说话；看不清，手机设置里的“朗读屏幕”能念给你听。',
    你会不会把我的生意告诉别人: '不会。我只查你这一家的记录，别家店问不到，你说的话别家也看不到；话筒只在你按住的时候才听。',
    你是机器人吗: '我是机器人，不是真人，按规则查你店里的记录来回答。要找真人，找帮你入驻的合伙人。',
    照片能不能直接拍给你看: '我看不了图片，只能看字。把图上写的那几个字打给我就行。',
  }),
  mood: says({
    好累啊: '辛苦了，先喝口水，歇五分钟。想看看店里的情况，问我“最近生意怎么样”；要出主意，问我“今天该做什么”。',
    '今天破两千了，高兴': '太好了，恭喜老板！趁大家高兴，结账时请他们扫码入会，下次还来。',
    我不想干了: '累了就先歇一天，别在最难受的时候做决定。真要算，把一份的成本、卖价和一个月的开销告诉我，我帮你算一天要卖多少份才够；不够再想怎么改，或者怎么转。',
    今天我过生日: '生日快乐，老板！今天给自己做份好的，早点收工。',
  }),
  sure: says({
    你确定吗: '数字来自本店在App里的记录：客人扫码付的、卖卡和充值的都算，收的现金不算。和你的本子对不上，多半是差在现金；每一笔都能在“今日收款”里核对。',
    '你听错了，不是问这个': '对不起，我理解错了。换个说法再问一次，短一点，把最想知道的那样说在前面，比如“昨天收了多少”。',
  }),
  clock: { answer: ({ words, said }) => tellTime({ words: plainly(words), said }, new Date()) },
  profit: {
    // Who names what it costs can be told what is left.
    answer: asked => /(?:成本|本钱|料钱).{0,4}[\d一二两三四五六七八九十]/.test(asked.words) ? breakEven(asked) : tellTakings(asked),
  },
} satisfies Abilities
