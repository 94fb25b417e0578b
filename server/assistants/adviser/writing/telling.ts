/** Notes that take up what they tell: why and when, who is wanted, for how much. What they leave open stays a blank. */
import type { Shop } from '../../../catalog/shops/tables'
import type { Post } from '../../../messaging/community/tables'
import { NUMBER } from '../../../tools/hearing/numbers'
import { festivalIn } from '../advice/festivals'
import { STRANGER } from '../named'

export interface Wanted {
  shop: Shop
  name: string
  said: string
  /** What the wish itself names: "写个[坏果包赔]的说明". */
  about?: string
  /** What they want to have told besides. */
  told?: string
  /** The product that they name. */
  product?: string
  /** Whom the shop looks for in the community. */
  job?: Post
}

/** All that they tell of it. */
export const matterOf = ({ about, told }: Wanted) => [about, told].filter(Boolean).join('，') || undefined

const DAY = '(?:今天|今晚|明天|后天|(?:下|这)?个?(?:周|星期|礼拜)[一二三四五六日天]|(?:大?年)?三十|(?:腊月|正月|大年)?初[一二三四五六七八九十]+|(?:\\d+|[一二三四五六七八九十]+)月(?:\\d+|[一二三四五六七八九十]+)[号日]?)'
export const DAYS = new RegExp(`${DAY}(?:[到至]${DAY})?`)

export const found = (pattern: RegExp, said: string, otherwise: string) => pattern.exec(said)?.[1] ?? otherwise

/** Why it is closed, as one tells it to customers. */
const reasons: [said: RegExp, why: string][] = [
  [/停水/, '停水'], [/停电/, '停电'], [/装修/, '店里装修'], [/盘点/, '盘点'], [/喜酒|结婚|喜事|满月/, '家里有喜事'], [/高考|中考/, '陪孩子考试'], [/台风|大雪|下雪/, '天气不好'], [/老人.{0,3}走|有事|住院|生病/, '家中有事'], [/进货/, '出门进货'],
]

export function closing({ name, said, ...wanted }: Wanted): string {
  const matter = matterOf({ name, said, ...wanted })
  const isTime = matter !== undefined && !/[休关停开不放回]/.test(matter)
  if (matter && !isTime) return `各位客人：${matter}。给您添麻烦了，到时候见！——${name}`
  const when = isTime ? matter : DAYS.exec(said)?.[0]
  const why = reasons.find(([reason]) => reason.test(said))?.[1]
  const festival = festivalIn(isTime ? matter : '') ?? festivalIn(said.replace(/初[一二三四五六七八].*/, ''))
  const holiday = festival ? `${festival}放假，` : ''
  return `各位客人：${why ? `因${why}，` : holiday}${name}${when || '__月__日到__月__日'}休息，过后照常开门。给您添麻烦了，回来见！`
}

/** "招个洗碗的", "招聘，洗碗工" and "写个招人的广告，要个洗碗的". */
const ROLES = [/(?:要个|招[聘人]?[，, ])([\p{Script=Han}]{2,5}?的?)(?:[，,。 ]|$)/u, /招(?:聘|人)?(?:一?[个名])?(?:会)?([\p{Script=Han}]{2,5}?)的?(?:贴子|帖子|广告|启事|告示|消息|信息|话|[，,。 ]|$)/u]
const NO_ROLE = /^(?:启事|工启|工的|个人|人|聘|的)/
const roleIn = (said: string) => ROLES.map(role => role.exec(said)?.[1]).find(role => role && !NO_ROLE.test(role)) ?? '__（岗位）'

const KEEP = /包[吃住早中午晚饭食宿餐]+/

/** Hours and pay as the shop's own post has them, where it looks for the same. */
function termsOf(role: string, job?: Post): string {
  const { salary_min: least, salary_max: most } = job?.extra ?? {}
  return job?.title.includes(role) ? `${job.content.split('。')[0]}${least ? `，一个月${least}到${most}元` : ''}` : '每天__点到__点，一个月__元'
}

export function hiring({ name, said, about, told, job }: Wanted): string {
  const role = about?.replace(/^招(?:聘|人|个)?/, '') ?? (told ? '人' : roleIn(said))
  const terms = told?.replace(/^招(?:聘|人)?(?:一?[个名])?/, '') ?? [termsOf(role, job), KEEP.exec(said)?.[0]].filter(Boolean).join('，')
  const wanted = /没经验|没做过|不会|会不会|学徒|包教/.test(said) ? '没做过也行，我们教' : '踏实肯干就行'
  return `${name}招${role}：${terms}。${wanted}，想来的打电话或到店里聊。`
}

/** What went wrong, so that the words are about it. */
const faults: [said: RegExp, told: string][] = [
  [/慢|久|等|晚/, '让您等了那么久'], [/头发|虫|异物/, '让您吃到了不该有的东西'], [/错/, '给您弄错了'], [/少/, '给您少装了'], [/空调|热|冷/, '店里让您坐得不舒服'], [/停[水电]/, '让您白跑一趟'], [/态度|凶/, '说话让您不舒服'],
]
export const apology = ({ name, said }: Wanted) =>
  `真对不起，${faults.find(([fault]) => fault.test(said))?.[1] ?? '这次让您不满意'}，是我们没做好，已经改了。下次来${name}跟我说一声，给您补上一份，不收钱。`

const LEFT = /([\p{Script=Han}]{1,4}?)(?:落|忘|掉|丢)(?:在|到|了|我|店)/u
/** What a customer wrote about, and what to write back. */
const replies: [said: RegExp, reply: (wanted: Wanted) => string][] = [
  [LEFT, ({ said }) => `您的${found(LEFT, said.replace(/(.)没\1/, '$1'), '东西').replace(/^.*(?:把|说|有|的|客人|顾客|问)/, '')}给您收好了，有空来店里拿就行`],
  [/几点|[开关]门|营业/, ({ shop }) => shop.hours ? `我们每天${shop.hours.replace('-', '到')}都在，欢迎您来` : '我们今天开着，欢迎您来'],
  [/谢|夸|好[喝吃]|喜欢/, () => '谢谢您，下次来还给您做得一样好'],
  [/慢|久|不满|不好|难|差|投诉|生气|[冷凉咸甜]了/, () => '实在抱歉，是我们没做好，下次来我给您重做一份'],
  [/留|订|预[订约]/, () => '好的，给您留着，到店说一声名字就行'],
]
/** "帮我回客人：今天没有了" says what to write. */
const OWN = /回(?:一[下句声])?(?:客人|他|她)?(?:一[下句声])?[，,：:](?!.*问)(.{3,})$/
export function replying(wanted: Wanted): string {
  const { said, told } = wanted
  const usual = replies.find(([matter]) => matter.test(said))?.[1](wanted)
  const otherwise = told && !/回|那[个位条]/.test(told) ? told : '消息看到了，__'
  return `“您好，${OWN.exec(said)?.[1] ?? usual ?? otherwise}。”`
}

/** The deal as they call it. */
const DEAL = new RegExp(`(买${NUMBER}[送赠]${NUMBER}|第二[杯份件个]半价|满${NUMBER}减${NUMBER}|全场${NUMBER}折|${NUMBER}折|免费[^，,。写 ]{1,8}|半价|充${NUMBER}送${NUMBER})`, 'u')
const occasions: [said: RegExp, told: string][] = [[/开业/, '开业啦，'], [/店庆|周年/, '过生日，'], [/清仓/, '清仓，']]
export function dealing(wanted: Wanted): string {
  const { name, said, product = '' } = wanted
  const matter = matterOf(wanted)
  if (matter) return `${matter}，先到先得！${name}等您来。`
  const when = DAYS.exec(said)?.[0] ?? festivalIn(said) ?? '__月__日到__月__日'
  const occasion = occasions.find(([words]) => words.test(said))?.[1] ?? ''
  return `${when}，${name}${occasion}${product}${found(DEAL, said, '__（什么东西、便宜多少）')}，先到先得！`
}

export function greeting({ name, said, told }: Wanted): string {
  const deal = told ? undefined : DEAL.exec(said)?.[0]
  const whom = STRANGER.exec(said)?.[0]
  if (/生日|寿/.test(said)) return `${whom ? `${whom}，` : ''}生日快乐！祝您天天开心、身体健康。这两天来${name}坐坐，有份小心意给您留着。`
  const festival = festivalIn(told ? said.replace(told, '') : said) ?? (/新年/.test(said) ? '新年' : undefined)
  const wish = festival ? `${festival}${festival === '清明' ? '安康' : '快乐'}！` : ''
  const offer = deal ? `这几天来店里${deal}。` : ''
  return `${wish}祝您和家人身体健康，万事顺顺当当。${told ? `${told}。` : offer}——一直惦记您的${name}`
}
