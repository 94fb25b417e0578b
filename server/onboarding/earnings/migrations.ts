import { addUpAll } from './sums'

export default { 'earnings are added up': addUpAll }
