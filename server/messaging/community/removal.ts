/** What is gone for good, with its pictures and all that hangs on it. */
import type { Backend } from '../../core/call'
import { dropPictures } from '../../tools/uploads/dropping'
import { countComments } from './comments'
import { comments, likes, posts, services } from './tables'

export function removePost(backend: Backend, id: number) {
  const { store } = backend
  const { pictures = [] } = store.find(posts, id) ?? {}
  store.remove(comments, { postId: id })
  store.remove(likes, { kind: 'post', likedId: id })
  store.remove(posts, id)
  dropPictures(backend, pictures)
}

export function removeService(backend: Backend, id: number) {
  const { store } = backend
  const { pictures = [] } = store.find(services, id) ?? {}
  store.remove(likes, { kind: 'service', likedId: id })
  store.remove(services, id)
  dropPictures(backend, pictures)
}

export function removeComment({ store }: Backend, id: number) {
  const comment = store.find(comments, id)
  store.remove(comments, id)
  if (comment) countComments(store, comment.postId)
}
