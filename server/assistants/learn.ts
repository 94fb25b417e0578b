/** Has residents' and merchants' questions learned. */
import { listener as adviser } from './adviser/hearing'
import { residents } from './assistant/hear/wishes'

for (const assistant of [residents, adviser]) assistant.learn()
