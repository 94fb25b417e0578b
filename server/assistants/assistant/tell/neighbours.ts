/** Words for what neighbours offer each other. */
import type { ServicePost } from '../../../messaging/community/tables'
import { vocabulary } from '../../../tools/hearing/needs'
import { read } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { noteOfService } from '../community/notes'
import { answerClauses } from '../community/verdict'
import type { Answer } from '../reply'
import { lines } from './lines'
import { calls } from './suggestions'

/** Who offers what; a neighbour may leave anything but the title open. */
export const serviceWords = ({ contactName, title, priceText, area }: ServicePost) => `${contactName}：${[title, priceText, area].filter(Boolean).join('，')}`
export const callNeighbour = ({ contactName, contactPhone }: ServicePost) => contactPhone ? [calls(contactName, contactPhone)] : []

/** Nothing but that is asked. */
const PHONE = /^的?(?:电话|号码|手机号?|联系方式)(?:号码?)?(?:是?多少|给我(?:一下)?|呢|有吗)?[吗呢?？]?$/

/** All that a neighbour offers who was called by their name; who asks something hears that first, of what they speak of. */
export function tellNeighbour(services: ServicePost[], question: string): Answer {
  const [first] = services
  const { contactName: name, contactPhone: phone } = first
  if (phone && PHONE.test(question.replace(name, ''))) return { text: `${name}的电话是${phone}。`, services: [first], suggestions: callNeighbour(first) }
  const clauses = plainly(question.replace(name, ' ')).split(' ').map(clause => read(clause))
  const words = wordsIn(plainly(question)).filter(word => word.length > 1 && word !== name)
  const needs = [...words, ...vocabulary().in(words).flatMap(({ means }) => [means.name, ...means.neighbours])]
  const meant = services.find(({ title, tags, categoryName }) => needs.some(word => `${title},${tags.join()},${categoryName}`.includes(word)))
  const answers = (meant ? [meant] : services).map(service => ({ service, told: answerClauses(noteOfService(service), clauses) }))
  const { service: best, told } = answers.find(({ told }) => told && !told.includes('没写')) ?? answers[0]
  const answer = told && (meant ?? (services.length === 1 || !told.includes('没写'))) ? `${told}。\n` : ''
  const all = lines(told && meant ? [meant] : services, service => `${serviceWords(service)}。${service.description}`)
  return {
    text: `${answer}${name}在社区登记了：${all}\n靠不靠谱我说不准，先打电话聊聊。`,
    services, suggestions: callNeighbour(best),
  }
}
