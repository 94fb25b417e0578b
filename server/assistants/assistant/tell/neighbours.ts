/** Words for what neighbours offer each other. */
import type { ServicePost } from '../../../messaging/community/tables'
import { noteOfService, noteWords } from '../community/notes'
import type { Answer } from '../reply'
import { lines } from './lines'
import { calls } from './suggestions'

export const callNeighbour = ({ contactName, contactPhone }: ServicePost) => contactPhone ? [calls(contactName, contactPhone)] : []
export const serviceLines = (services: ServicePost[]) => lines(services, service => noteWords(noteOfService(service)))

/** All that a neighbour offers who was called by their name. */
export const tellNeighbour = (services: ServicePost[]): Answer => ({
  text: `${services[0].contactName}在社区登记了：${serviceLines(services)}\n靠不靠谱我说不准，先打电话聊聊。`, services, suggestions: callNeighbour(services[0]),
})
