/** When the shop is open, and whether customers read of a holiday. */
import type { Asked } from '../question'
import type { State } from './state'

const FREE = /放假|休息|歇业|春节|过年|停业/

function tellHolidays({ shop: { hours, intro } }: Asked): string {
  const told = intro.split(/[。！；\n]/).find(part => FREE.test(part))
  return told ? `写了，店铺简介里有“${told}”。` : `还没有写：店铺简介里没提放假，客人看到的还是每天${hours ?? '都开'}。要写，在商户中心点“店铺设置”，放在简介最前面。`
}

/** What customers ask is answered in the shop's words. */
function tellHours({ shop: { hours }, said: { about } }: Asked): string | undefined {
  if (!hours || /问/.test(about)) return undefined
  const [from, to] = hours.split('-')
  return `${/开门/.test(about) ? `${from}开门，${to}关门` : `${to}关门，${from}开门`}，每天一样。要改，在商户中心点“店铺设置”。`
}

export const opening: State[] = [
  { said: /(?:放假|休息|歇业|停业)[^，,]{0,8}(?:[设写挂说][^，,]{0,3}了|看[得不]到|知道)|(?:[设写挂]了?|看得到)[^，,]{0,4}(?:放假|休息)[^，,]{0,3}(?:没|吗|$)/, tell: tellHolidays },
  { said: /^(?:我们?|店里?|现在|平时|写的?|设的?|登记的?|app上|是|·)*(?:几点|什么时候|几时)[开关]门$|(?:营业|开)到几点$|营业时间(?!.*隔壁)[^，,]{0,6}(?:几点|是什么|多少)/, tell: tellHours },
]
