/** Has residents' and merchants' questions learned. */
import { answers as advice } from './adviser/fixed'
import { listener as adviser } from './adviser/hearing'
import { answers } from './assistant/abilities/ability'
import { residents } from './assistant/hear/wishes'

for (const assistant of [residents, answers, adviser, advice]) assistant.learn()
