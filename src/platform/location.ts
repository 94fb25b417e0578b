/** Where the phone is, in the GCJ-02 degrees that Chinese maps use. Fails with a text when it can't or may not tell, or not within `patience` ms. */
export async function getLocation({ patience = 30000 } = {}): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) => {
    const options = { timeout: patience, maximumAge: 60000, enableHighAccuracy: true }
    navigator.geolocation.getCurrentPosition(resolve, ({ message }) => reject(message || '定位失败'), options)
  })
  // The first page asks at once, but can do without an answer.
  const { default: gcoord } = await import('gcoord')
  const [longitude, latitude] = gcoord.transform([coords.longitude, coords.latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}
