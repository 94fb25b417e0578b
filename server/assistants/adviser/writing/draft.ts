/** A text for a merchant, made again from all that they said of it: what is to stand in it, in their order, and how it should be. */
import type { Product } from '../../../catalog/products/tables'
import { festivalCalled, festivalNames } from '../../../core/calendar'
import { sentencesIn } from '../../../core/text'
import { NUMBER } from '../../../tools/hearing/numbers'
import { partsIn, replaced } from '../../talk/parts'
import { money } from '../ability'
import { onShelf } from '../advice/usual'
import { productsNamed } from '../people-and-goods'
import type { Question } from '../question'
import { namesIn } from '../talk-names'
import { clausesIn, isManner, joined, type Role, roleOf, toThem, wishIn } from './clauses'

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
interface Item { text: string; product?: Product; price?: string; turn?: number; isUsual?: boolean }
type Whose = Pick<Question, 'store' | 'shop'>

export const GAP = /__（[^）]*）/
const BLANK = '空着的填上就能发。告诉我要说什么，我直接写进去，比如“写个通知，明天停水不营业”。'

/** "再加一句…", "就说…", "告诉大家…", "…也写上" */
export const LEADS = /^(?:那|再|也|还|就|要|记得|顺便|最后|后面|末尾|结尾|你|把)*(?:(?:加|带|补|添|提|写)(?:上|明|到|清楚|个|一?[句条点]|一?下(?!次)|些)+|[写说讲](?:说|是|一[下声])?)|^(?:告诉|提醒|通知|[叫让喊请])(?:[他她]们?|大家|客人们?|老客|会员)/
const BEHIND = /(?:这句话?)?[也都就]?[写加带放说讲提留](?:上去?|进去|一[下哈]|店里的|我们?的)[咧哈吧啊]*$/
const AT_FRONT = /^(?:在|再)?(?:(?:前面|开头|抬头)(?:再|也)?(?:[加写](?:上|个?一?句)?)?|[加写](?:上|个|一个)?(?:开头|抬头))/
/** "招早班店员的" */
const HIRES = /^招(?![牌呼])聘?[个人]*(.*?)的?$/
/** All of it anew. */
const ANEW = /^(?:你|那)*[就只][写说]/
/** "写完整一点：…" */
const ALL_OF_IT = /^写[^，,\s]*[:：]/
const UNWANTED = /^(?:去掉|删掉|删了|不要|别|莫)[写提说]*[“"]?(.+?)$|^把?(.+?)(?:去掉|删掉|删了|不要了?|莫写|别写|不写)$/
const ABOUT_IT = /[“”"]|(?:[两三四五]?个字|这个词|那?[一这那]?句|[那这]个|了)$/g
/** "不是初六是初八", "把39改成35" */
const INSTEAD = /不是([^，,\s]+?)[，,\s]*是([^，,\s]+)|把?([^，,\s]*?)[改换](?:成|为)[：:\s]*([^，,\s]+)/g
/** It stays, whatever they are sorry for. */
const APOLOGY = /^.{0,4}(?:对不起|抱歉|不好意思)，/
const CORRECTED = /^(?:不对|错了|我(?:说|要|指)的?是)/
const HOUR = new RegExp(`${NUMBER}点(?:半|${NUMBER}分?)?`)
const PRICE = /\d+(?:\.\d+)?[元块]\d?/

/** What the shop's page says, in place of its name. */
const fields: [called: RegExp, told: (shop: Question['shop']) => string | null | undefined][] = [
  [/^(?:联系|店里)?的?(?:电话号?码?|联系方式)$/, ({ phone }) => phone && `电话${phone}`], [/^地址|^位置/, ({ address }) => address], [/^营业时间/, ({ hours }) => hours && `${hours}营业`], [/^店名/, ({ name }) => name],
]
const OF_GOODS = /^(?:价[钱格]|[几多]多?少?钱|里面有.*|有什么.*|介绍.*|特点|材料|怎么做的|口味)$/

/** What it takes to sound so; nobody here writes it in another tone. */
const tones: Partial<Record<Role, string>> = { festive: '喜气洋洋迎好日子', warm: '老街坊们', polite: '打扰大家一下' }
/** 元旦放假 alone leaves open when. */
const SHORT = 5

export class Draft {
  private items: Item[] = []
  private front: string[] = []
  private roles: Role[] = []
  private occasion = ''
  private left: string[] = []
  private turn = 0
  private isAnew = false

  /** `to` is whom it greets by name. */
  constructor(private readonly whose: Whose, private readonly form: Form, private readonly to?: string) {}

  /** What they ask it for; what comes before the wish led to it, unless it is all that they tell: "元旦1号到3号不开门 帮我写个通知". */
  begin(said: string): this {
    const clauses = clausesIn(this.to ? said.replace(this.to, '他').replace(this.to.replace(/（.*/, '').slice(-2), '他') : said)
    const at = clauses.findIndex(clause => wishIn(clause) && (roleOf(clause) === 'aside' || !isManner(clause)))
    this.occasion = festivalCalled(festivalNames.find(name => said.includes(name)) ?? '') ?? /生日|新年/.exec(said)?.[0] ?? ''
    this.take(at < 0 ? clauses : [...clauses.slice(0, at).filter(clause => HIRES.test(clause)), ...wishIn(clauses[at])!, ...clauses.slice(at + 1)], true)
    if (!this.items.length) this.take(clauses.slice(0, Math.max(at, 0)).filter(clause => roleOf(clause) === 'said'), true)
    const { usual, isAdvert } = this.form
    const product = isAdvert && (this.spokenOf() ?? (this.items.length ? undefined : onShelf(this.whose)[0]))
    if (product && !this.items.some(item => item.product)) this.items.push({ text: '', product, isUsual: !this.items.length })
    return this.items.length || GAP.test(usual) ? this : this.say(usual)
  }

  /** This as it stands. */
  say(text: string): this {
    this.items.push({ text: text.replace(/。$/, '') })
    return this
  }

  /** Whether they say what is to stand in it. */
  get isTold() { return this.items.length > 0 }

  /** What they say next changes it. */
  change(said: string): this {
    // What nobody filled in is no longer wanted.
    this.items = ALL_OF_IT.test(said) ? [] : this.items.filter(({ text }) => !GAP.test(text))
    this.take(clausesIn(joined(said).replace(INSTEAD, (_, former = '', other = '', told = '', instead = '') => {
      this.replace(former || told, other || instead)
      return ''
    })), false)
    return this
  }

  private take(clauses: string[], isAsked: boolean) {
    this.left = []
    this.turn++
    let isFront = false
    let isCorrected = clauses.some(clause => CORRECTED.test(clause))
    for (const clause of clauses) {
      const role = roleOf(clause)
      const unwanted = UNWANTED.exec(clause)?.slice(1).find(Boolean)
      const told = [AT_FRONT, CORRECTED, /^[吧呗嘛]/, LEADS, BEHIND].reduce((rest, way) => rest.replace(way, ''), clause).replace(HIRES, '$1')
      const items = this.itemsOf(told)
      if (AT_FRONT.test(clause)) isFront = true
      else if (!items && isManner(clause)) {
        this.roles.push(role!)
        if (role === 'again') this.praiseAnother()
        if (role === 'tone') this.left.push(`“${clause}”我写不来，照着改几个字再发。`)
        continue
      } else if (unwanted) {
        this.leaveOut(unwanted.replace(ABOUT_IT, ''))
        continue
      }
      if (!isAsked && ANEW.test(clause)) [this.items, this.isAnew] = [[], true]
      if (told.length < 2 || told.length < 4 && this.form.usual.includes(told)) continue
      if (!isAsked && !role && told === clause && !items) this.left.push(`“${clause}”没写进去：要写，就说“加一句…”。`)
      else if (isFront) this.front.push(told)
      else for (const item of items ?? [{ text: toThem(/券$/.test(told) && !/[送发]/.test(told) ? `送您一张${told}` : told) }]) this.add({ ...item, turn: this.turn }, isCorrected)
      isCorrected = false
    }
  }

  private add(item: Item, isCorrected: boolean) {
    const at = this.items.findLastIndex(({ product }) => isCorrected ? !product === !item.product : product && product.id === item.product?.id)
    if (at < 0) this.items.push(item)
    else this.items[at] = item
  }

  /** In place of what wasn't named. */
  private praiseAnother() {
    const shelf = onShelf(this.whose)
    this.items = this.items.map(item => item.isUsual ? { ...item, product: shelf[(shelf.findIndex(({ id }) => id === item.product!.id) + 1) % shelf.length] } : item)
  }

  /** "蜂蜜和米", "桂花奶茶和价格": where all of it is known, it is told in the shop's words. */
  private itemsOf(told: string): Item[] | undefined {
    const items = told.split(/[和跟、]/).map(piece => this.itemOf(piece))
    return items.every(item => item !== undefined) ? items : undefined
  }

  /** Goods with what the shop says of them, or what stands in its page. */
  private itemOf(piece: string): Item | undefined {
    const { store, shop } = this.whose
    const field = fields.find(([called]) => called.test(piece))
    if (field) return { text: field[1](shop) ?? '' }
    const named = productsNamed(store, shop, piece)
    const goods = named?.rows[0] ?? this.items.findLast(({ product }) => product)?.product ?? this.spokenOf()
    const said = piece.replace(named?.called ?? '', '').replace(/^[的那]+|[的那个]+$/g, '')
    // 桂花奶茶 is 金桂珍珠奶茶.
    const rest = named && said.length < 3 && Array.from(said).some(sign => named.rows[0].name.includes(sign)) ? '' : said
    const isPrice = rest.replace(PRICE, '').replace(/^一?[斤个杯份盒袋只篮]$/, '') === ''
    if (!goods && OF_GOODS.test(rest)) return { text: `__（${piece}）` }
    if (!goods || !(rest ? OF_GOODS.test(rest) || isPrice : named)) return undefined
    return { text: '', product: goods, price: rest && isPrice ? rest : undefined }
  }

  /** Of which goods their own words speak. */
  private spokenOf(): Product | undefined {
    const text = this.items.map(({ text }) => text.replace(/送.*/, '')).join('，')
    return text ? productsNamed(this.whose.store, this.whose.shop, text)?.rows[0] : undefined
  }

  private leaveOut(unwanted: string) {
    // "满减" is "满100减10".
    const like = new RegExp(Array.from(unwanted, sign => sign.replace(/\W/u, '\\$&')).join('[^，。]*'))
    this.items = this.items.flatMap(item => {
      if (item.product) return like.test(item.product.name) ? [] : item
      const text = item.text.replace(unwanted, '')
      return text === item.text && like.test(text) || text.length < 2 && item.text !== text ? [] : { text }
    })
  }

  /** In place of what is like it: goods, an hour, a name, a price; else of what was said last. */
  private replace(former: string, other: string) {
    const item = this.itemOf(other)
    const goods = this.items.findLastIndex(({ product }) => product)
    const found = this.items.findLastIndex(({ text }) => former && text.includes(former))
    const at = found < 0 ? this.items.findLastIndex(({ text }) => text) : found
    if (item?.product && goods >= 0) this.items[goods] = item
    else if (/的$/.test(other)) return
    else if (at < 0) this.items.push({ text: toThem(other) })
    else this.items[at] = { turn: found < 0 ? this.turn + 1 : this.items[at].turn, text: found < 0 ? (APOLOGY.exec(this.items[at].text)?.[0] ?? '') + this.like(this.items[at].text, toThem(other)) : this.items[at].text.replaceAll(former, other) }
  }

  private like(text: string, other: string): string {
    // "今天晚上六点" stays this evening.
    if (HOUR.test(text) && HOUR.exec(other)?.[0] === other) return text.replace(HOUR, other)
    if (/^\d+$/.test(other) && /\d/.test(text)) return text.replace(/\d+/, other)
    const names = namesIn(this.whose)
    const parts = partsIn(other, names)
    return parts.length ? replaced(text, parts, names) : other
  }

  private describe({ product, price, text }: Item): string {
    if (!product) return text
    const isPriced = this.items.some(({ text }) => PRICE.test(text))
    const lines = sentencesIn(product.description)
    const told = this.is('short') ? [] : this.is('long') ? lines : lines.slice(0, 1)
    return [product.name, price ?? (isPriced ? '' : money(product.price)), ...told].filter(Boolean).join('，')
  }

  private is = (role: Role) => this.roles.findLast(one => one === role || (role === 'short' || role === 'long') && (one === 'short' || one === 'long')) === role

  toString(): string {
    const { whose: { shop }, form: { opening = '', usual, ending = '', isFestive, isAlone }, to, items, isAnew } = this
    const body = items.reduce((text, item, at) => {
      const before = items[at - 1]
      return text && `${text}${text.length < SHORT || before?.turn === item.turn && !item.product && !before.product ? '，' : '。'}${this.describe(item)}` || this.describe(item)
    }, '')
    const whole = usual.startsWith('__') && body.length < SHORT || !body ? [body, usual].filter(Boolean).join('，') : body
    const more = ending && this.is('long') ? [shop.address && `我们在${shop.address}`, shop.hours && `${shop.hours}营业`].filter(Boolean).join('，') : ''
    const tone = tones[this.roles.findLast(role => role in tones) ?? 'said']
    const greeting = to ? `${to.replace(/（.*/, '')}您好！` : tone ? `${tone}${opening.includes('：') ? '：' : '，'}` : isAlone && isAnew || this.front.length && opening.includes('：') || whole.startsWith(opening[0]) ? '' : opening
    const begun = `${isFestive && this.occasion && !whole.includes('快乐') ? `${this.occasion}快乐！` : ''}${greeting}${this.front.map(one => `${one}，`).join('')}`
    const text = `${begun}${whole}。${more && `${more}。`}${this.is('short') || isAlone && items.length > 1 ? '' : ending}`.replace(/([！？])。|。(?=，)/g, '$1')
    return [`${text}——${shop.name}`, ...text.includes('__') ? [BLANK] : [], ...this.left].join('\n')
  }
}
