/** Words for what neighbours offer each other. */
import type { ServicePost } from '../../../messaging/community/tables'
import type { Answer } from '../reply'
import { lines } from './lines'
import { calls } from './suggestions'

/** Who offers what; a neighbour may leave anything but the title open. */
export const serviceWords = ({ contactName, title, priceText, area }: ServicePost) => `${contactName}：${[title, priceText, area].filter(Boolean).join('，')}`
export const callNeighbour = ({ contactName, contactPhone }: ServicePost) => contactPhone ? [calls(contactName, contactPhone)] : []

/** All that a neighbour offers who was called by their name. */
export const tellNeighbour = (services: ServicePost[]): Answer => ({
  text: `${services[0].contactName}在社区登记了：${lines(services, service => `${serviceWords(service)}。${service.description}${service.contactPhone && `电话${service.contactPhone}。`}`)}\n靠不靠谱我说不准，先打电话聊聊。`,
  services, suggestions: callNeighbour(services[0]),
})
