/** Has residents' and merchants' questions learned. */
import { answers } from './adviser/fixed'
import { listener as adviser } from './adviser/hearing'
import { residents } from './assistant/hear/wishes'

for (const assistant of [residents, adviser, answers]) assistant.learn()
