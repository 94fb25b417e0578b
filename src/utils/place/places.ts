import { chooseLocation, type ChosenPlace } from '@/platform/maps'
import { apiGet } from '@/utils/api'
import { listOf } from '@/utils/reply'

/** Lets the user choose one of the town's places; nothing when they gave up. `onLost` hears that they did so because the map didn't come. */
export async function choosePlace(onLost?: () => void): Promise<ChosenPlace | undefined> {
  let isLost = true
  const place = await chooseLocation(async (keyword, near) => {
    isLost = false
    const reply = await apiGet('/api/place/list', { keyword, ...near, pageSize: 30 }).catch(error => {
      isLost = true
      throw error
    })
    return listOf(reply.data)
  })
  if (!place && isLost) onLost?.()
  return place
}

/** An address with the name of the place, as one line. */
export const placeText = ({ address, name }: ChosenPlace) => address + name
