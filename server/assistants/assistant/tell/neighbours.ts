/** Words for what neighbours offer each other. */
import type { ServicePost } from '../../../messaging/community/tables'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { answerNote } from '../community/answer-note'
import { noteOfService } from '../community/notes'
import type { Answer } from '../reply'
import { lines } from './lines'
import { calls } from './suggestions'

/** Who offers what; a neighbour may leave anything but the title open. */
export const serviceWords = ({ contactName, title, priceText, area }: ServicePost) => `${contactName}：${[title, priceText, area].filter(Boolean).join('，')}`
export const callNeighbour = ({ contactName, contactPhone }: ServicePost) => contactPhone ? [calls(contactName, contactPhone)] : []

/** All that a neighbour offers who was called by their name; who asks something hears that first. */
export function tellNeighbour(services: ServicePost[], question: string): Answer {
  const [{ contactName: name }] = services
  const asked = question.replace(name, ' ')
  const meant = services.find(({ title, tags }) => wordsIn(plainly(asked)).some(word => word.length > 1 && `${title},${tags.join()}`.includes(word))) ?? services[0]
  const told = answerNote(noteOfService(meant), asked)
  return {
    text: `${told && `${told}。\n`}${name}在社区登记了：${lines(services, service => `${serviceWords(service)}。${service.description}`)}\n靠不靠谱我说不准，先打电话聊聊。`,
    services, suggestions: callNeighbour(meant),
  }
}
