import gcoord from 'gcoord'

/** Where the phone is, in the GCJ-02 degrees that Chinese maps use. Fails with a text. */
export function getLocation({ timeout = 30000 } = {}): Promise<{ latitude: number; longitude: number }> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(({ coords }) => {
      const [longitude, latitude] = gcoord.transform([coords.longitude, coords.latitude], gcoord.WGS84, gcoord.GCJ02)
      resolve({ latitude, longitude })
    }, error => reject(error.message || '定位失败'), { timeout, maximumAge: 60000, enableHighAccuracy: true })
  })
}
