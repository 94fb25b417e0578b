/** For whom or for what a present is, and what shops write of things that suit. */
import type { Product } from '../../../catalog/products/tables'

interface Occasion {
  said: RegExp
  told: RegExp
  /** It suits nobody else: a basket for the sick is no birthday present. */
  isOnly?: true
}

const occasions: Occasion[] = [
  { said: /生日|过寿|做寿|大寿|周岁/, told: /生日|寿/, isOnly: true },
  { said: /病|医院|手术|住院|探望|看望/, told: /探望|病房/, isOnly: true },
  { said: /小孩|满月|孙[子女]|外甥|侄/, told: /玩具|喂养|婴儿/, isOnly: true },
  { said: /[爷奶]{2}|外[公婆]|爸|妈|岳|丈母娘|丈人|亲家|公公|婆婆|长辈|老人|老师|领导|[六七八九]十(?:岁|大寿)/, told: /长辈|老人|寿|蜂蜜|茶(?!歇)/ },
  { said: /女朋友|爱人|闺蜜|情人节|七夕|纪念日/, told: /花束|裙|布包|手工皂/ },
  { said: /乔迁|搬[新家]|新家|新居|开业/, told: /绿植/ },
  { said: /外地|老家|客户|带[回走]|特产/, told: /伴手礼|送礼|蜂蜜/ },
]

const textOf = ({ name, category, description, tags }: Product) => [name, category, description, tags].join()

/** How many of their reasons it suits; nothing where it is meant for another. */
export function suits(product: Product, said: string): number | undefined {
  const text = textOf(product)
  const fitting = occasions.filter(({ told }) => told.test(text)).map(occasion => ({ ...occasion, isMeant: occasion.said.test(said) }))
  return fitting.some(({ isOnly, isMeant }) => isOnly && !isMeant) ? undefined : fitting.filter(({ isMeant }) => isMeant).length
}
