/** The way from a shop's address to its door. */
import { openLocation } from '@/platform/maps'
import { getDeviceInfo, isPhone, openApp } from '@/platform/system'
import { isInWechat } from '@/platform/wechat'
import { ui } from '@/utils/ui'

type Degrees = number | string | undefined
interface Destination { latitude?: Degrees; longitude?: Degrees; name?: string; address?: string; fail?: () => void }

/** Amap's address for turn-by-turn navigation. */
const navigationLink = (latitude: number, longitude: number) =>
  `${getDeviceInfo().platform === 'ios' ? 'iosamap' : 'androidamap'}://navi?sourceApplication=Vorlane&lat=${latitude}&lon=${longitude}&dev=0&style=2`

/** Navigates with Amap where it is installed; everywhere else the phone's own map shows the place. */
export async function openMapNavigation({ latitude, longitude, name = '', address = '', fail }: Destination) {
  const [lat, lon] = [Number(latitude), Number(longitude)]
  if (!lat || !lon) {
    ui.showToast('暂无位置信息')
    return fail?.()
  }
  const isOnTheWay = isPhone() && !isInWechat() && await openApp(navigationLink(lat, lon))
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
