/** The way from a shop's address to its door. */
import { openLocation } from '@/platform/maps'
import { getDeviceInfo, openApp } from '@/platform/system'
import { ui } from '@/utils/ui'

type Degrees = number | string | undefined
interface Destination { latitude?: Degrees; longitude?: Degrees; name?: string; address?: string; fail?: () => void }

const AMAP = 'com.autonavi.minimap'
const schemes: Record<string, string | undefined> = { ios: 'iosamap', android: 'androidamap', harmonyos: 'androidamap' }

/** Amap's address for turn-by-turn navigation; other phones have none. */
export function navigationLink(platform: string, latitude: number, longitude: number): string | undefined {
  const scheme = schemes[platform]
  return scheme && `${scheme}://navi?sourceApplication=Vorlane&lat=${latitude}&lon=${longitude}&dev=0&style=2`
}

/** Navigates with Amap where it is installed; everywhere else the phone's own map shows the place. */
export async function openMapNavigation({ latitude, longitude, name = '', address = '', fail }: Destination) {
  const [lat, lon] = [Number(latitude), Number(longitude)]
  if (!lat || !lon) {
    ui.showToast('暂无位置信息')
    return fail?.()
  }
  const link = navigationLink(getDeviceInfo().platform, lat, lon)
  const isOnTheWay = link !== undefined && await openApp(AMAP, link)
  if (!isOnTheWay) await openSystemMap(lat, lon, name, address, fail)
}

async function openSystemMap(latitude: number, longitude: number, name: string, address: string, fail?: () => void) {
  try {
    await openLocation({ latitude, longitude, name, address })
  } catch {
    ui.showToast('打开地图失败')
    fail?.()
  }
}
