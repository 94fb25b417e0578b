import { giveApplications } from './sample'

export default {
  /** Partners see the shops that they won by their applications. */
  'shops of the first partner': giveApplications,
}
