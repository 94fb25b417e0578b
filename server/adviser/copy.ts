/** A few lines that a merchant can post or send as they stand, from what his shop sells. */
import { needOf } from '../assistant/needs'
import { comingDays } from '../autopilot/calendar'
import { openCouponsOf } from '../coupons/record'
import { isRare, wordsIn } from '../hearing/words'
import { type Product, products } from '../products/tables'
import { firstSentence } from '../text'
import type { Abilities, Asked } from './ability'
import { money } from './ability'
import { productsNamed } from './named'

/** "写句杨枝甘露的广告" names what it is about, also what the shop doesn't sell. */
const ABOUT = /(?:写|编|来|想)[\S]{0,3}?(?:[句条段个]|一下)?(?:关于|推荐|介绍)?([\p{Script=Han}]{2,8}?)的?(?:广告|文案|朋友圈|介绍|宣传|海报)/u
/** One word that stands in no table, or is something to eat, drink or buy: not half a sentence. */
const isThing = (word: string) => wordsIn(word).length <= 2 && (wordsIn(word).some(isRare) || Boolean(needOf(word)))

interface Told { name: string; about: string; price: string; shop: string; festival: string; offer: string }

/** Said by people, not by a form. Each next wish for another one takes the next. */
const long: ((told: Told) => string)[] = [
  ({ festival, name, about, price, shop, offer }) => `${festival ? `${festival}快到了，` : '今天想对自己好一点？'}来${shop}，${name}${price}。${about}${offer}`,
  ({ festival, name, about, shop, offer }) => `${festival ? `${festival}怎么过？` : '有人问我们家先试什么，'}答案是${name}。${about}${shop}等你。${offer}`,
  ({ festival, name, about, shop, offer }) => `忙了一天${festival ? `，又到${festival}` : ''}，留一点时间给${name}。${about}我们在${shop}。${offer}`,
]
const short: ((told: Told) => string)[] = [
  ({ festival, name, offer }) => `${festival ? `${festival}，` : '今天，'}来份${name}。${offer}`,
  ({ festival, name, offer }) => `${festival ? `${festival}的` : '今日份'}小快乐：${name}。${offer}`,
]

/** For a blackboard, or who wants to laugh. */
const funny: ((told: Told) => string)[] = [
  ({ name }) => `外面冷，里面有${name}。您看着办。`, ({ name }) => `今天的烦恼，${name}说它来负责。`, ({ name }) => `减肥明天再说，${name}今天就凉了。`,
  ({ name }) => `不进来也行，就是${name}会有点难过。`, ({ name }) => `医生没说不能喝${name}。老板说：一杯就好，两杯也行。`,
]

/** What isn't about a product: the blanks are his to fill. */
const notes: [said: RegExp, text: (shop: string) => string][] = [
  [/放假|休息|歇业|不营业|停业/, shop => `各位客人：${shop}__月__日到__月__日休息，__月__日照常开门。给您添麻烦了，回来见！`],
  [/道歉|抱歉|对不起/, shop => `真对不起，这次是我们没做好，已经改了。下次来${shop}跟我说一声，给您重做一份，不收钱。`],
  [/招聘|招人|招个/, shop => `${shop}招人：__（岗位），每天__点到__点，月薪__元，没做过也行，带您上手。想来的打电话或到店里聊。`],
  [/搬家|搬到|换地方|搬了/, shop => `${shop}搬家啦，新店在__，还是原来的人、原来的味道，来认个门吧！`],
  [/涨价/, shop => `跟老客人说一声：材料涨了，${shop}从__月__日起__每份涨__元，用料不减。谢谢您一直照顾。`],
  [/买一送一|半价|打折/, shop => `__月__日到__月__日，${shop}买一送一，先到先得，送完为止！`],
  [/祝福|拜年|新年好|生日/, shop => `祝您天天开心，身体健康，万事顺顺当当。——一直惦记您的${shop}`],
  [/没来过|没消费|入会后|从没/, shop => `您入会后还没来坐过，${shop}给您留了一份小心意，路过就进来歇歇脚。`],
  [/老客|好久没来|回来|想念/, shop => `好久没见您来了，${shop}一直给您留着位子。这两周来坐坐，给您备了一份小心意。`],
]

/** "红枣姜茶想个名字". */
const NAMING = /([\p{Script=Han}]{2,8}?)[，, ]*(?:想|取|起)个(?:好听的)?名/u

/** To be spoken before a camera. */
const video = ({ name, about, price, shop, festival, offer }: Told) =>
  `（对着镜头）${festival ? `${festival}快到了，` : ''}来我们店，先试这一样：${name}。\n（拍做的过程）${about}${price && `只要${price}。`}\n（拍门口）${shop}，来了就说看视频来的。${offer}`

const subjectOf = ({ store, shop }: Asked, text: string): { known?: Product; name: string } => {
  const wanted = ABOUT.exec(text)?.[1]
  const known = productsNamed(store, shop, text)?.rows[0]
  if (!known && wanted && isThing(wanted)) return { name: wanted }
  // "带上我们的桂花" is a word of a product, though none is called so.
  const best = known ?? store.first(products, { shopId: shop.id, onSale: true }, '-sales')
  return { known: best, name: best?.name ?? shop.name }
}

function write(asked: Asked): string {
  const { store, shop, question, before = '' } = asked
  const text = `${before} ${question}`
  if (/叫什么.{0,4}好|套餐.{0,6}名/.test(question)) return '三个名字你挑：老街双人份、暖手搭档、下午茶小满足。'
  const unnamed = NAMING.exec(question)?.[1]
  if (unnamed) return `三个名字你挑：${isThing(unnamed) ? ['暖手', '慢煮', '老街'].map(word => word + unnamed).join('、') : '暖手小满足、老街慢煮、下午第一份'}。定价就参照店里差不多的那几样。`
  const note = notes.find(([said]) => said.test(text))?.[1](shop.name)
  if (note) return `${note}\n空着的填上就能发。`
  const { known, name } = subjectOf(asked, text)
  const festival = comingDays().find(({ name }) => text.replace('过年', '春节').includes(name.replace(/节$/, '')))?.name ?? ''
  const [coupon] = /优惠|券|折|活动|福利|便宜/.test(text) ? openCouponsOf(store, shop.id) : []
  const isShort = /短|简单|一句|几个字/.test(question)
  const ways = /逗|笑|趣|幽默|俏皮|好玩|黑板|活泼/.test(text) ? funny : isShort ? short : long
  // Another question begins with another text.
  const turn = (before ? before.split('\n').length : 0) + (before || question).length
  const about = known ? firstSentence(known.description) : ''
  const told = (/视频|抖音|镜头|口播/.test(text) ? video : ways[turn % ways.length])({ name, festival, shop: shop.name, about: about && `${about}。`, price: known ? `${money(known.price)}` : '', offer: coupon ? `现在能领“${coupon.title}”，店铺页面点一下就有。` : '' })
  return `${told}\n${known || name === shop.name ? '不合意就说“换一条”“再短点”“加个优惠”。' : `店里的商品还没有${name}，记得先用“AI建品”上架。`}`
}

export const copy = {
  copy: {
    again: /再|短|长[点些一]|换|重[写新来]|加[上个点]|别太|不要|太[土硬长短正]|活泼|正式|幽默|有趣|俏皮|表情|不好|不行|去掉|带上/,
    answer: write,
  },
} satisfies Abilities
