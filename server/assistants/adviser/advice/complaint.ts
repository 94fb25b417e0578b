/** Customers who aren't content: first what to do, then the words for it. */
import { dayOf } from '../../../core/town-time'
import { reviews } from '../../../messaging/reviews/tables'
import { dayText } from '../../records/asks'
import type { Abilities } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { TASTE } from './worth'

const QUOTED = /说(.{3,}?)的(?:那|客人|顾客|评价|差评)/
/** So many signs in a row are no chance. */
const ALIKE = 4

/** "说等了二十五分钟的那个客人，怎么回他": who wrote that may have their answer. */
function answeredBefore({ store, shop, words }: Question): string | undefined {
  const [, quoted = ''] = QUOTED.exec(words) ?? []
  const parts = Array.from(quoted, (_, at) => quoted.slice(at, at + ALIKE)).filter(({ length }) => length === ALIKE)
  const review = parts.length ? store.all(reviews, { shopId: shop.id, published: true }).find(({ content, replies }) => replies.length && parts.some(part => content.includes(part))) : undefined
  return review && `${dayText(dayOf(review.createdAt))}的那条评价已经回过了：“${review.replies.at(-1)!}”他下次来，当面再说一声就好。`
}

const TOLD = /(?:客人|顾客|有人|客户|他|她)[^，,]{0,3}?(?:说|讲|嫌|投诉|反映|问)(?:我们|我)?([^，,。？?]{3,20})/
/** What else stands in the same clause: "给了三星", "问能不能来按". */
const BESIDE = /(?:，|,)?(?:给了?.?[一二两三四五\d]颗?星|问.*|打了.*|怎么.*|帮我.*)$/
const UNWELL = /发?麻|[疼痛晕]|孕|血压|过敏|发烧|受伤|扭[到伤了]|骨折|手术|心脏|伤口/

/** Words that take up what the customer said, and promise nothing in the merchant's name: "客人说喊服务员要喊三遍". */
function replyTo({ words }: Question): string | undefined {
  const said = (TOLD.exec(words) ?? QUOTED.exec(words))?.[1].replace(BESIDE, '')
  if (UNWELL.test(words) && /能不能|可不可以|能.{0,6}[吗不]/.test(words)) return '别急着接，身体的事问医生。可以这样说：“您好，这个先去医院看看，医生说可以了您再来，身体要紧。”'
  return said && said.length >= 3 ? `可以这样说：“真对不起，${said}，换了谁都不高兴。是我们没做好，已经在改了，谢谢您直说。”` : undefined
}

const WANTS_REPLY = /怎么(?:回(?!事)|答|安抚|哄|(?:跟|和|对)?[他她]?(?:说|讲|解释))|(?:帮|替)我[^，,]{0,3}回|回[他她一]|写[^，,]{0,3}回复/
const BAD = /不|没|冇|太|错|坏|慢|久|等|凉|冷|硬|脏|短|小|磕|碰|谢了|[三四五]遍|吵|臭|味|破|漏|老|还是|假|乱|丢|掉|白/
/** Who asks something isn't complaining. */
const ASKS = /(?:客人|顾客|有人|客户|他|她)[^，,]{0,3}问|能不能|有没有|可不可以/
/** For these there are better words, or more to do than to reply. */
const OF_ITS_OWN = /[甜咸淡辣酸苦贵]|口味|分量|[少忘落]|肚子|吐|新鲜|过期|赔|退|钱|投诉|举报|冤枉|骂/

/** What to write to somebody who complains, or who asks what a doctor should tell. */
export const replyWanted = (asked: Question): string | undefined =>
  WANTS_REPLY.test(asked.words) && (UNWELL.test(asked.words) || !ASKS.test(asked.words) && BAD.test((TOLD.exec(asked.words) ?? QUOTED.exec(asked.words))?.[1] ?? '') && !OF_ITS_OWN.test(asked.words))
    ? replyTo(asked)
    : undefined

const CONTENT = '先道歉，再说怎么改，能补一份或送张券最好。可以这样说：“不好意思让您不满意，这次是我们没做好，下次来我给您重做一份。”'
/** "有人说擦得干净，怎么谢她" */
const GLAD = /(?<!不是)夸我|谢谢?[他她]/
const PRAISED = '可以这样回：“谢谢您特意来夸我们！您满意，我们就高兴，下次来跟我说一声！”在“客户消息”里发给他，或者下次见面说；评价下面不能回。'
const WAITING = '可以这样说：“让您久等了，实在抱歉。今天单子多，这份我给您多加一点，下次提前在App里订，到店就能拿。”'

export const complaints = {
  complaint: { again: /换一|再[短长来]|太长/, ...says({
    客人不满意怎么办: asked => replyTo(asked) ?? CONTENT,
    '有人说太咸，我要不要改味道': TASTE,
    好评怎么回: PRAISED,
    客人说喝完拉肚子: '先关心人：陪他去医院，东西和单据都留着。该不该赔、赔多少，打12315问，他们也会来调解。',
    客人说东西不新鲜: '马上道歉退钱，别争，把东西留着、拍好照。可以这样说：“实在对不起，这份我退给您，再给您重做一份。”',
    客人赖着不给钱: '先问清楚为什么：不满意的，商量退一部分或重做；就是不想给的，说“监控里都有，您把钱付了就好”，还不付就打110，别动手，也别扣他的东西。',
    '客人乱说，冤枉我们怎么办': '先别对骂，把监控、单子和聊天记录找出来，截图存好。可以这样说：“您说的那天我们查了记录，请您来店里一起看看，真是我们的错一定负责。”明显造谣的，截图发给帮你入驻的合伙人。',
    客人要求赔偿: '真是你弄错、弄坏的，先认下来，能返工就返工，小钱当场退或送张券，比争赢了划算。该不该退、该不该赔说不清，打12315问，他们也会来调解。',
    '东西送错了，客人生气': '是你弄错的就马上补：能重做就重做送过去，来不及就退钱，再送一份小东西。可以这样说：“对不起，是我们弄错了，现在就给您补上，这份不收钱。”',
    // Who wrote of it afterwards stands no more in the shop.
    客人嫌慢怎么办: asked => (/星|评价|差评|昨|上次|那天/.test(asked.words) ? replyTo(asked) : undefined) ?? WAITING,
    客人嫌贵怎么办: '可以这样说：“我们用的料实在，所以是这个价。您可以先试小一点的，或者领张券再付，能便宜些。”',
    客人说分量少: '当着他的面再称一次、数一次。可以这样说：“谢谢您提醒，我现在就给您补上。”没有少，也别争，送一小份更省事。',
    客人说太甜了怎么回: '别生气，可以这样回：“不好意思没合您的口味，谢谢您直说。下次来告诉我您喜欢的口味，我给您重做一份，不收钱。”',
    客人把东西忘在店里: '先收好，照会员资料上的电话告诉他；不知道是谁的，在社区发一条招领。来拿的时候，先请他说说是什么样的。',
    客人骂人怎么办: '先把人请到一边，听他说完，别当着别的客人争。可以说：“您先别急，是我们的问题我马上处理。”自己话说重了，也道个歉。他动手或砸东西，就打 110。',
    差评怎么处理: '先看他说的对不对：说对了就改，在“客户消息”里道个歉、发张券。App里不能删评价，也不能在下面回复；多请满意的客人写几句，差评就沉下去了。',
    小孩在店里乱跑怎么说: '笑着提醒一句，别当众说他：“麻烦您照看一下，怕碰到别的客人。”再给受影响的那位换个位子。',
  }, asked => GLAD.test(asked.words) ? PRAISED : answeredBefore(asked)) },
} satisfies Abilities
