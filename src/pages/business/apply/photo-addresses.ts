import { sendPicture } from '@/utils/api/merchant'

/** Sends the photos of a form, by the names of its fields, and gives where they went. What arrived once isn't sent again. */
export function usePhotoAddresses() {
  const sent = new Map<string, string>()

  return async <Photos extends Record<string, string>>(photos: Photos): Promise<Photos> => {
    const addresses: Record<string, string> = {}
    for (const [field, photo] of Object.entries(photos)) {
      if (photo && !sent.has(photo)) sent.set(photo, await sendPicture(photo, 'document'))
      addresses[field] = sent.get(photo) ?? ''
    }
    return addresses as Photos
  }
}
