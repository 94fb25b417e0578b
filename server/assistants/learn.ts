/** Has residents' and merchants' questions learned. */
import { listeners } from './listeners'

for (const listener of listeners) listener.learn()
