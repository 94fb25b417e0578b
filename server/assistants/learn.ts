/** Has residents' and merchants' questions learned. */
import { fixed as merchants } from './adviser/fixed'
import { listener as adviser } from './adviser/hearing'
import { fixed as residents } from './assistant/abilities/ability'
import { residents as assistant } from './assistant/hear/wishes'
import { nexts } from './assistant/next'

for (const listener of [assistant, nexts, residents.listener, adviser, merchants.listener]) listener.learn()
