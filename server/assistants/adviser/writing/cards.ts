/** What stands on a card that goes with flowers or a cake: the words of who gives it, not of the shop. */
import { festivalIn } from '../advice/festivals'
import type { Wanted } from './telling'

/** For whom, and what one may say to them. */
const lines: [whom: RegExp, ...said: string[]][] = [
  [/妈|母亲|婆婆|丈母娘/, '妈，您歇一天，今天家里的事我来。', '妈，花会谢，惦记您不会。', '谢谢妈，我过得好，都是您教的。'],
  [/爸|父亲|公公|岳父/, '爸，少操点心，我们都好。', '爸，有空一起喝两杯。'],
  [/老[婆公]|爱人|媳妇|女朋友|男朋友|对象|情人|表白|喜欢的/, '和你在一起，平常日子也好过。', '今年是你，明年也是你。', '下班早点回来，饭我做。'],
  [/老师|师傅|教练/, '谢谢老师，您说过的话我都记着。', '老师，您教的我用上了，谢谢您。'],
  [/爷爷|奶奶|外公|外婆|老人|寿|长辈/, '祝您身体硬朗，吃得香，睡得好！', '愿您年年都有今天这样的笑脸。'],
  [/病|住院|康复|手术/, '好好养着，别的都不急，我们等你回来。'], [/开业|开张/, '开业大吉，客人一天比一天多！'], [/结婚|新人|新婚|婚礼/, '新婚快乐，往后有商有量，热热闹闹。'],
  [/乔迁|新家|搬家/, '搬新家啦，住得舒心，日子红火！'], [/小孩|小朋友|宝宝|孩子|女儿|儿子|满月|周岁/, '今天你最大，快快乐乐长大！'], [/对不起|道歉|吵架/, '是我不好，别生气了，好不好？'],
  [/朋友|闺蜜|同事|同学|领导|客户/, '认识你真好，天天开心！', '谢谢你一直照应，祝你事事顺利。'],
]
const USUAL = ['愿你天天都有开心的事。', '想到你，就送来了。']

const SEVERAL = /[两三四五六\d][条句个](?!字|月|人)/

export function card({ said }: Wanted): string {
  const [, ...known] = lines.find(([whom]) => whom.test(said)) ?? [undefined, ...USUAL]
  const festival = /结婚.{0,3}年/.test(said) ? undefined : festivalIn(said)
  const occasion = /生日|寿/.test(said) ? '生日快乐！' : festival ? `${festival}快乐！` : ''
  return (SEVERAL.test(said) ? known : known.slice(0, 1)).map(line => `“${occasion}${line}”`).join('\n')
}
