/** What they wish otherwise of a text: "再短点", "换一条", "加一句当天能送到". Such wishes stand behind the first one. */

export const OTHERWISE = /^再|短|长[点些一]|^换|换一?[个条句种]|重[写新来]|加(?:上|[个点](?!蛋)|一?句)|别太|(?<!请)不要|太[土硬长短正]|活泼|正式|客气|礼貌|热情|幽默|有趣|俏皮|表情|不好|不行|去掉|带上/
const SHORTER = /短(?!视频|信)|简单|一句话|就一句|太长/
const POLITE = /客气|礼貌|热情|诚恳/
/** "加一句当天能送到", "文案里加一句“周末也开”" */
const ADDED = /加(?:上|一)?[一]?[句个条]?(?:话)?[，：:]?["“]?((?![句个条])[^”"，。]{3,})/

export interface Wanted { /** The text that they want. */ text: string; /** What they wished of it since, in their order. */ otherwise: string[] }

export function wantedIn(words: string): Wanted {
  const [first, ...others] = words.split(/[，,。]/)
  const isOtherwise = (clause: string) => clause.length <= LONGEST && OTHERWISE.test(clause)
  return { text: [first, ...others.filter(clause => !isOtherwise(clause))].join('，'), otherwise: others.filter(isOtherwise) }
}
const LONGEST = 16

export const isShort = ({ otherwise }: Wanted) => otherwise.some(wish => SHORTER.test(wish))

/** What they want to have in it besides. */
export const withAdded = (text: string, { otherwise }: Wanted): string => otherwise.reduce((told, wish) => {
  const added = ADDED.exec(wish)?.[1]
  // Who says it twice wants it once.
  return added && !Array.from(added).every(sign => told.includes(sign)) ? `${told}${added}！` : told
}, text)

/** Thanks, or who writes, alone say nothing of what it is for. */
const GREETS = /^(?:谢谢|您好，我是|您好|各位)[^，。！]*[。！]$/

/** A note has one wording: it gets shorter or politer. */
export function inManner(note: string, wanted: Wanted): string {
  const sentences = note.split(/(?<=[。！；])/)
  const short = isShort(wanted) ? (sentences.find(sentence => !GREETS.test(sentence)) ?? note).replace(/；$/, '。') : note
  const polite = wanted.otherwise.some(wish => POLITE.test(wish)) ? `您好！${short.replace(/^您好[，！]/, '')}给您添麻烦了，真心谢谢您体谅！` : short
  return withAdded(polite, wanted)
}
