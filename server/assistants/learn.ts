/** Has residents' and merchants' questions learned. */
import { endWith } from '../core/startup-error'
import { listeners } from './listeners'

try {
  for (const listener of listeners) listener.learn()
} catch (error) {
  endWith(error)
}
