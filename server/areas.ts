/** Everything that the backend answers, one file an area. */
import { accounts } from './accounts'
import { appService } from './app-service'

export const areas = [accounts, appService]
