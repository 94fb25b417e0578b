/** What people ask of a shop and what shops write, where both mean the same in other words. */
import { readFileSync } from 'node:fs'
import { amenities, type Amenity } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import { type Kind, measuresIn } from '../../../tools/hearing/measures'
import { listed, usually } from '../../../tools/hearing/words'
import type { Line } from './lines'

export interface Topic {
  said: RegExp
  /** Whether a line tells of it. */
  told: (line: Line) => boolean
  /** It is no subject, but how the answer must look: so long, so many, somebody. */
  isForm?: true
  /** What a thing or a place should have. */
  isWish?: true
  /** Speaks for a line, though others may answer without. */
  isAside?: true
}

/** What is asked about, and not only how long or for whom. */
export const isSubject = ({ isForm, isAside }: Topic) => !isForm && !isAside

/** Each row of the file means one thing: people ask by any of its words, and lines tell by any, those after "/" in lines alone; "…" stands for a few signs. */
const rows = readFileSync(new URL('../../../tools/hearing/questions/meanings.txt', import.meta.url), 'utf8').trim().split('\n')

const pattern = (words: string) => new RegExp(listed(words).map(word => word.split('…').map(usually).join('[^，。 ]{0,4}')).join('|'), 'i')
const meanings = rows.map((row): Topic => {
  const [said, alsoTold = ''] = row.split(' / ')
  const told = pattern(`${said} ${alsoTold}`)
  return { said: pattern(said), told: ({ text }) => told.test(usually(text)) }
})

/** How long somebody has worked there is nobody's question. */
const holds = (of: Kind) => ({ text, from }: Line) => from !== 'people' && measuresIn(text).some(measure => measure.of === of)
/** What a line must tell that answers "要多久" or "哪个师傅". */
const forms: [said: RegExp, told: (line: Line) => boolean][] = [
  [/[多几]久|要[^ ]{0,6}(?:小时|分钟|钟头)[吗不]|多长(?:时间|(?= |$))|几分钟|几天|几个?小时|多少(?:时间|分钟|天|年)/, holds('time')],
  [/几个人|多少人|几个小孩|多少个小孩|够几/, holds('people')], [/多大(?!的?[狗包])|几岁/, holds('age')], [/几辆|几台车/, holds('cars')],
  [/谁|擅长|有没有[^ ]*(?:师傅|老师|教练)|哪(?:个|一?位)(?:师傅|老师|技师|发型师|教练|阿姨)|哪个[^ ]{0,4}[手好]/, ({ from }) => from === 'people'],
  [/几点(?!钟?[^ ]{0,2}[开关没收]|以后)/, ({ text }) => hoursIn(text).all.length > 0],
  [/多少度|几度/, ({ text }) => text.includes('度')],
  [/哪[几一]?天|星期几|周几/, ({ text }) => /周[一二三四五六日]|星期|每天/.test(text)],
]

const topics: Topic[] = [
  ...meanings,
  ...forms.map(([said, told]) => ({ said, told, isForm: true as const })),
]

/** What places have or allow is known by its own words: "喂奶" asks for a 母婴室. */
const amenityTopics = new Map<Amenity, Topic>()
function topicOf({ word, means }: { word: string; means: Amenity }): Topic {
  const topic = amenityTopics.get(means) ?? { said: new RegExp(word), isWish: true as const, told: ({ text }: Line) => means.found.some(known => text.includes(known)) }
  amenityTopics.set(means, topic)
  return topic
}

export function topicsIn(text: string, words: string[]): Topic[] {
  const found = topics.filter(({ said }) => said.test(text))
  return [...found, ...amenities.in(words).filter(({ word, means }) => !found.some(({ said }) => said.test(word) || said.test(means.found[0]))).map(topicOf)]
}
