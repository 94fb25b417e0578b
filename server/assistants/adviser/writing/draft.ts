/** A text for a merchant, made again from all that they said of it: what is to stand in it, in their order, and how it should be. */
import type { Product } from '../../../catalog/products/tables'
import { festivalCalled, festivalNames } from '../../../core/calendar'
import { sentencesIn } from '../../../core/text'
import { NUMBER } from '../../../tools/hearing/numbers'
import { partsIn, replaced } from '../../talk/parts'
import { money } from '../ability'
import { onShelf } from '../advice/usual'
import { productsNamed } from '../people-and-goods'
import type { Whose } from '../tables/whose'
import { namesIn } from '../talk-names'
import { clausesIn, isManner, isOrder, joined, type Role, roleOf, toThem, withoutOrder } from './clauses'

/** How a text begins, what it says where they tell nothing, and how it ends. */
export interface Form {
  opening?: string
  usual: string
  ending?: string
  /** It praises goods, by default what sells best. */
  isAdvert?: boolean
  /** A festival is wished well. */
  isFestive?: boolean
  /** So it ends only where they tell one thing. */
  isAlone?: boolean
}

/** `turn` is when they said it: what was said in one breath stays together. */
interface Part { text: string; product?: Product; isUsual?: boolean; turn?: number }

const BLANK = '空着的填上就能发。告诉我要说什么，我直接写进去，比如“写个通知，明天停水不营业”。'

/** "再加一句…", "就说…", "告诉大家…", "…也写上" */
export const LEADS = /^(?:那|再|也|还|就|要|记得|顺便|最后|后面|末尾|结尾|前面|开头|你|把)*(?:(?:加|带|补|添|提|写)(?:上|明|到|清楚|个|一?[句条点]|一?下(?!次)|些)+|[写说讲](?:说|是|一[下声])?|推(?:荐|广|(?![拿迟出后])))|^(?:告诉|提醒|通知|安慰|[叫让喊请催问])(?:一?下)?(?:[他她]们?|大家|客人们?|老客|会员)/
const BEHIND = /(?:这句话?)?[也都就]?[写加带放说讲提留](?:上去?|进去|一[下哈]|店里的|我们?的)[咧哈吧啊]*$/
const AT_FRONT = /^(?:在|再|加|写|上|个)*(?:前面|开头)/
/** "招早班店员的" */
const HIRES = /^招(?![牌呼])聘?[个人]*(.*?)的?$/
/** All of it anew: "就写蜂蜜和米", "写完整一点：…" */
const ANEW = /^(?:你|那)*[就只][写说]|^写[^，,\s]*[:：]/
const UNWANTED = /^(?:去掉|删掉|删了|不要?|别|莫)[写提说]+[“"]?(.+?)$|^(?:去掉|删掉|删了|不要)[“"]?(.+?)$|^把?(.+?)(?:去掉|删掉|删了|不要了?|莫写|别写|不写)$/
const ABOUT_IT = /[“”"]|(?:[两三四五]?个字|这个词|那?[一这那]?句|[那这]个|了)$/g
/** "不是初六是初八", "把39改成35", "改八点", "我说的是柠檬茶" */
const INSTEAD = /不是([^，,\s]+?)[，,\s]*是([^，,\s]+)|把?([^，,\s]*?)[改换](?:成|为|(?=[\d一二两三四五六七八九十]+(?![个条句种下])))[：:\s]*([^，,\s]+)|^(?:不对|错了|我(?:说|要|指)的?是)()[，,\s]*是?([^，,\s]+)/g
/** It stays, whatever they are sorry for. */
const APOLOGY = /^.{0,4}(?:对不起|抱歉|不好意思)，/
const PRICE = /\d+(?:\.\d+)?[元块]|价\d/
/** One takes the place of another. */
const alike = [new RegExp(`${NUMBER}点(?:半|${NUMBER}分?)?`), /\d+(?:\.\d+)?[元块]?/]

/** What the shop's page says, in place of its name. */
const fields: [called: RegExp, told: (shop: Whose['shop']) => string | null | undefined][] = [
  [/^(?:联系|店里)?的?(?:电话号?码?|联系方式)$/, ({ phone }) => phone && `电话${phone}`], [/^地址|^位置/, ({ address }) => address], [/^营业时间/, ({ hours }) => hours && `${hours}营业`], [/^店名/, ({ name }) => name],
]
const OF_GOODS = /^(?:价[钱格]|[几多]多?少?钱|里面有.*|有什么.*|介绍.*|特点|材料|怎么做的|口味)$/

/** What it takes to sound so; nobody here writes it in another tone. */
const tones: Partial<Record<Role, string>> = { festive: '喜气洋洋迎好日子', warm: '老街坊们', polite: '打扰大家一下' }
/** 元旦放假 alone leaves open when. */
const SHORT = 5

export class Draft {
  private parts: Part[] = []
  private roles: Role[] = []
  private left: string[] = []
  private occasion = ''
  private isUnpriced = false
  private turn = 0

  /** `to` is whom it greets by name. */
  constructor(private readonly whose: Whose, private readonly form: Form, private readonly to?: string) {}

  /** What they ask it for. */
  begin(said: string): this {
    const clauses = clausesIn(this.to ? said.replace(this.to, '他').replace(this.to.replace(/（.*/, '').slice(-2), '他') : said)
    this.occasion = festivalCalled(festivalNames.find(name => said.includes(name)) ?? '') ?? /生日|新年/.exec(said)?.[0] ?? ''
    this.take(clauses.flatMap(clause => isOrder(clause) ? withoutOrder(clause).flatMap(piece => this.withoutWhom(piece)) : clause), true)
    const { usual, isAdvert } = this.form
    const spokenOf = this.spokenOf()
    // "冬至后暖饮的朋友圈" says when, not what.
    const isOpen = !this.isTold || clauses.every(isOrder) && !this.parts.some(({ text }) => roleOf(text) === 'said')
    const product = spokenOf ?? (isOpen ? onShelf(this.whose)[0] : undefined)
    if (isAdvert && product && !this.parts.some(part => part.product)) this.parts.push({ text: '', product, isUsual: !spokenOf })
    return this.isTold || usual.startsWith('__') ? this : this.say(usual)
  }

  /** "给老客", but "给青砖厚乳茶" is what it is about. */
  private withoutWhom(piece: string): string[] {
    const [, whom] = /^[给跟对替](.+)/.exec(piece) ?? []
    return !whom ? [piece] : this.partOf(whom) ? [whom] : []
  }

  /** This as it stands. */
  say(text: string): this {
    this.parts.push({ text: text.replace(/。$/, '') })
    return this
  }

  /** Whether they say what is to stand in it. */
  get isTold() { return this.parts.length > 0 }

  /** What they say next changes it. */
  change(said: string): this {
    this.take(clausesIn(joined(said).replace(INSTEAD, (_, ...told: (string | undefined)[]) => {
      const [former = '', other = ''] = [0, 2, 4].map(at => told.slice(at, at + 2)).find(([, other]) => other) ?? []
      this.replace(former, other)
      return ''
    })), false)
    return this
  }

  private take(clauses: string[], isFirst: boolean) {
    this.left = []
    this.turn++
    for (const clause of clauses) {
      const told = [AT_FRONT, /^[吧呗嘛]/, LEADS, BEHIND].reduce((rest, way) => rest.replace(way, ''), clause).replace(HIRES, '$1')
      const pieces = told.split(/[和跟、]/).map(piece => this.partOf(piece))
      const known = pieces.every(part => part !== undefined) ? pieces : undefined
      const role = roleOf(clause)
      const unwanted = UNWANTED.exec(clause)?.slice(1).find(Boolean)
      if (!known && isManner(clause)) this.sound(role!, clause)
      else if (unwanted) this.leaveOut(unwanted.replace(ABOUT_IT, ''))
      else if (!isFirst && !role && told === clause && !known) this.left.push(`“${clause}”没写进去：要写，就说“加一句…”。`)
      else if (told.length > 1) {
        if (!isFirst && ANEW.test(clause)) this.parts = []
        const parts = (known ?? [{ text: toThem(/券$/.test(told) && !/[送发]/.test(told) ? `送您一张${told}` : told) }]).map(part => ({ ...part, turn: this.turn }))
        const others = this.parts.filter(({ product }) => !product || !parts.some(part => part.product?.id === product.id))
        this.parts = AT_FRONT.test(clause) ? [...parts, ...others] : [...others, ...parts]
      }
    }
  }

  private sound(role: Role, clause: string) {
    this.roles.push(role)
    if (role === 'tone') this.left.push(`“${clause}”我写不来，照着改几个字再发。`)
    // In place of what wasn't named.
    const shelf = onShelf(this.whose)
    if (role === 'again') this.parts = this.parts.map(part => part.isUsual ? { ...part, product: shelf[(shelf.findIndex(({ id }) => id === part.product!.id) + 1) % shelf.length] } : part)
  }

  /** Goods are told in the shop's words, and so is what stands in its page. */
  private partOf(piece: string): Part | undefined {
    const { store, shop } = this.whose
    const field = fields.find(([called]) => called.test(piece))
    if (field) return { text: field[1](shop) ?? '' }
    const named = productsNamed(store, shop, piece)
    const rest = piece.replace(named?.called ?? '', '').replace(/^[的那]+|[的那个]+$/g, '')
    // 桂花奶茶 is 金桂珍珠奶茶.
    const isNamed = named && (!rest || rest.length < 3 && Array.from(rest).some(sign => named.rows[0].name.includes(sign)))
    if (!isNamed && !OF_GOODS.test(rest)) return undefined
    const product = named?.rows[0] ?? this.parts.findLast(({ product }) => product)?.product ?? this.spokenOf()
    return product ? { text: '', product } : { text: `__（${piece}）` }
  }

  /** Of which goods their own words speak. */
  private spokenOf(): Product | undefined {
    const text = this.parts.map(({ text }) => text.replace(/送.*/, '')).join('，')
    return text ? productsNamed(this.whose.store, this.whose.shop, text)?.rows[0] : undefined
  }

  private leaveOut(unwanted: string) {
    if (/^价/.test(unwanted)) this.isUnpriced = true
    // "满减" is "满100减10".
    const like = new RegExp(Array.from(unwanted, sign => sign.replace(/\W/u, '\\$&')).join('[^，。]*'))
    this.parts = this.parts.flatMap(part => {
      const text = part.text.replace(unwanted, '')
      return like.test(part.product?.name ?? (text === part.text ? text : '')) || !part.product && text.length < 2 ? [] : { ...part, text }
    })
  }

  /** In place of what is like it: goods, an hour, a name, a price; else of what was said last. */
  private replace(former: string, other: string) {
    const goods = this.partOf(other)?.product
    const kind = alike.find(kind => kind.exec(other)?.[0] === other)
    const like: ((part: Part) => unknown)[] = goods ? [({ product }) => product] : [({ text }) => former && text.includes(former), ({ text }) => kind?.test(text), ({ text }) => text]
    const found = like.map(isLike => this.parts.findLast(isLike)).find(Boolean)
    if (!found) this.parts.push({ text: goods ? '' : toThem(other), product: goods, turn: this.turn })
    else if (goods) found.product = goods
    else if (former && found.text.includes(former)) found.text = found.text.replaceAll(former, other)
    else if (kind?.test(found.text)) found.text = found.text.replace(kind, other)
    else if (!/的$/.test(other)) {
      const names = namesIn(this.whose)
      const parts = partsIn(other, names)
      found.text = parts.length ? replaced(found.text, parts, names) : (APOLOGY.exec(found.text)?.[0] ?? '') + toThem(other)
      found.turn = this.turn + 1
    }
  }

  private describe({ product, text }: Part): string {
    if (!product) return text
    const isPriced = this.isUnpriced || this.parts.some(({ text }) => PRICE.test(text))
    const lines = sentencesIn(product.description)
    return [product.name, isPriced ? '' : money(product.price), ...this.is('short') ? [] : this.is('long') ? lines : lines.slice(0, 1)].filter(Boolean).join('，')
  }

  private is = (role: 'short' | 'long') => this.roles.findLast(one => one === 'short' || one === 'long') === role

  toString(): string {
    const { whose: { shop }, form: { opening = '', usual, ending = '', isFestive, isAlone }, to, parts } = this
    const body = parts.reduce((text, part, at) => {
      const before = parts[at - 1]
      const isOneBreath = text.length < SHORT || before?.turn === part.turn && !part.product && !before?.product
      return `${text}${text && (isOneBreath ? '，' : '。')}${this.describe(part)}`
    }, '')
    const whole = usual.startsWith('__') && body.length < SHORT ? [body, usual].filter(Boolean).join('，') : body
    const more = ending && this.is('long') ? [shop.address && `我们在${shop.address}`, shop.hours && `${shop.hours}营业`].filter(Boolean).join('，') : ''
    const tone = tones[this.roles.findLast(role => role in tones) ?? 'said']
    const greeting = to ? `${to.replace(/（.*/, '')}您好！` : tone ? `${tone}${opening.includes('：') ? '：' : '，'}` : isAlone && APOLOGY.test(`${whole}，`) ? '' : opening
    const text = `${isFestive && this.occasion && !whole.includes('快乐') ? `${this.occasion}快乐！` : ''}${greeting}${whole}。${more && `${more}。`}${this.is('short') || isAlone && parts.length > 1 ? '' : ending}`
    return [`${text.replace(/([！？])。|。(?=，)/g, '$1')}——${shop.name}`, ...text.includes('__') ? [BLANK] : [], ...this.left].join('\n')
  }
}
