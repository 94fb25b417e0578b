/** Four figures and more stand below each other: in a sentence nobody finds their own. */
const ITEM = String.raw`(?:（[^）\n]*）|[^：。；，、（\n])*`
const RUN = new RegExp(String.raw`(?<=([：。\n]))(${ITEM}(?:、${ITEM}){3,})(?:。|$)`, 'gm')
/** "12月18日221元", "晚上303笔" */
const LABEL = /^(?:\d+月\d+日|[^\d（：]+)(?=\d)/
/** Of a sentence its beginning would stand in the first line. */
const SENTENCE = /是|有|在/

export const laidOut = (text: string) => text.replace(RUN, (said, before: string, run: string, at: number) => {
  const items = run.split(/、(?![^（]*）)/)
  if (!items.every(item => /\d/.test(item)) || before !== '：' && SENTENCE.test(items[0])) return said
  return `${before === '\n' ? '' : '\n'}· ${items.map(item => item.replace(LABEL, '$&：')).join('\n· ')}${/^[^\n]/.test(text.slice(at + said.length)) ? '\n' : ''}`
}).replace(/([。！？]”)。/g, '$1')
