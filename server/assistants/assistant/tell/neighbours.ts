/** Words for what neighbours offer each other. */
import type { Post, ServicePost } from '../../../messaging/community/tables'
import type { Asker } from '../asker'
import { noteIn, noteOfService, noteWords } from '../community/notes'
import type { Answer } from '../reply'
import { lines } from './lines'
import { calls } from './suggestions'

export const callNeighbour = ({ contactName, contactPhone }: ServicePost) => contactPhone ? [calls(contactName, contactPhone)] : []
export const serviceLines = (services: ServicePost[]) => lines(services, service => noteWords(noteOfService(service)))

/** All that a neighbour offers, sells or looks for who was called by their name. */
export function tellNeighbour({ store }: Pick<Asker, 'store'>, services: ServicePost[], posts: Post[]): Answer {
  const notes = [...services.map(noteOfService), ...posts.map(post => noteIn(store, post))]
  const [{ whom, phone }] = notes
  return { text: `${whom}在社区登记了：${lines(notes, noteWords)}\n靠不靠谱我说不准，先打电话聊聊。`, services, posts, suggestions: phone ? [calls(whom, phone)] : [] }
}
