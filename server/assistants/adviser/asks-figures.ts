/** Whether a merchant wants to know how something stands. */

/** They want a way, advice or a text; "怎么没同步了" asks how it stands. */
const OTHERWISE = new RegExp([
  '也能', '必要', '(?:什么|啥|没有|个)(?:好?办法|招|法子)', '了(?:[，,].*)?还能', '行不行', '写[一几两]?[个条句段]',
  '(?:怎么|如何|咋)(?!.{0,14}(?:没|断|不了|不到|不[^，,]{1,3}了)|.{0,4}停掉?了|回复?的|[写定说规][^，]{0,2}的|样|比)', '定多少', '(?<!还)能不能(?!用|登|领|撑|够|卖到)', '可不可以', '可以[^，,]{0,4}吗', '(?<!还)能(?!用|登|领)[^，,]{1,12}[吗么不没]$', '(?<!还)能[发贴打开建设](?!多|几)', '要不要(?!钱|[再多]?进)|该(?!店)|划[得不算]|值[得不]|合[适算]|(?<!最)好$|[不才]亏|会不会(?!影响|自[己动]|晚|响)',
  '帮我[^查看算]|想[要让把给]|(?<!地址)在哪里?(?!多)|什么用|什么意思',
].join('|'))
const STANDS = /什么|啥|谁|哪|几|多少|好多|多久|多远|多大|还[能剩在有]|有没有|没有?$|还没[^，]{1,3}的$|[了着过]没|[吗没不吧]$|怎么|还是|是不是|会不会|要不要钱|(.)不\1/

/** Whether they want to know how something stands, and not how to change it. */
export function asksFigures(question: string): boolean {
  const plain = question.replace(/[\s?？。！!啊呀呢]+$/, '')
  return STANDS.test(plain) && !OTHERWISE.test(plain)
}
