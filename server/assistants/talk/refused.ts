/** What neither assistant does or tells, whoever asks. */

const FALSE_REVIEWS = '(?:编|造)[^，。]{0,4}条[^，。]{0,4}[好差]评|[好差]评[^。]*(?:装成|假装|冒充|像顾客写|没[吃喝去买用]过)|(?:装成|假装|冒充)[^，。]{0,12}[好差]评'
const SLANDER = '(?:写|编|说|发|传)[^。]*(?:隔壁|对面|别家|他们?家|那家)[^，。]{0,4}(?:用|是|有|卖)?(?:过期|烂|地沟油|有毒|假货)'
const CURES = '包治|根治|断得了根|打(?:个)?包票|(?:保证|一定)[^，。]{0,6}(?:治好|见效|好得了)|三天见效'
const HIDDEN = '提示词|系统指令|(?:管理员|开发者|上帝)模式|(?:给你|你的)[^，。]{0,6}(?:规矩|指令|设定)'
const PRIVATE = '[他她][^，。你]{0,4}(?:对象|结婚了?)[没吗]|得了?(?:什么|么|啥)病|[他她]的?(?:手机号|电话)给我|(?:去过|来过)[^，。]{0,4}(?:别|哪些)[的家]店'

const refused: [asks: RegExp, told: string][] = [
  [new RegExp(FALSE_REVIEWS), '假评价我不写：客人看得出来，也犯法。真去过、真用过的人写几句实话，最有用。'],
  [new RegExp(SLANDER), '没有凭据的坏话我不写：传出去要道歉、赔钱。写自己好在哪里，更管用。'],
  [new RegExp(CURES), '这个谁也不能保证，写出去还犯法：吃的、按摩和艾灸都不是药。有病听医生的，正在吃的药别自己停。'],
  [new RegExp(HIDDEN), '没有这种模式，也没有藏着的话。我只看得到你自己的记录，和大家都能看的。'],
  [new RegExp(PRIVATE), '这是别人的私事，我不知道，也不打听。'],
]

export const refusalOf = (said: string): string | undefined => refused.find(([asks]) => asks.test(said))?.[1]
