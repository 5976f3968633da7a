import { shallowReactive } from 'vue'
import { Capacitor } from './shell'
import { storage } from './storage'

interface SystemInfo {
  platform: 'ios' | 'android'
  /** Name and version, as "Android 14". */
  system: string
  brand: string
  model: string
  /** Stays the same for this phone. */
  deviceId: string
  language: string
  pixelRatio: number
  statusBarHeight: number
  /** The app's area, in px: on a wide window the phone-wide column. */
  windowWidth: number
  windowHeight: number
  /** What the system covers at the foot of the window: nothing, the app draws its tab bar itself. */
  windowBottom: number
  screenWidth: number
  screenHeight: number
  /** What no notch or gesture bar covers. */
  safeArea: { top: number; right: number; bottom: number; left: number; width: number; height: number }
}

/** The column and the safe area are known to the styles only. */
const probe = document.body.appendChild(document.createElement('i'))
probe.style.cssText =
  'position:fixed;visibility:hidden;width:var(--column);padding:env(safe-area-inset-top) env(safe-area-inset-right) ' +
  'env(safe-area-inset-bottom) env(safe-area-inset-left)'

function measure() {
  const style = getComputedStyle(probe)
  const px = (text: string) => parseFloat(text) || 0
  const width = px(style.width) || innerWidth
  const [top, right, bottom, left] = [style.paddingTop, style.paddingRight, style.paddingBottom, style.paddingLeft].map(
    px,
  ) as [number, number, number, number]
  return {
    pixelRatio: devicePixelRatio,
    statusBarHeight: top,
    windowWidth: width,
    windowHeight: innerHeight,
    windowBottom: 0,
    screenWidth: width,
    screenHeight: innerHeight,
    safeArea: {
      top,
      left,
      right: width - right,
      bottom: innerHeight - bottom,
      width: width - left - right,
      height: innerHeight - top - bottom,
    },
  }
}

function browserDevice() {
  const { userAgent, language } = navigator
  const ios = /(iPhone|iPad).*? OS (\d+(?:_\d+)?)/.exec(userAgent)
  const [, version = '14', model = 'Browser'] = /Android ([\d.]+)(?:; ([^;)]+))?/.exec(userAgent) ?? []
  return ios
    ? { platform: 'ios' as const, system: `iOS ${ios[2].replace('_', '.')}`, brand: 'Apple', model: ios[1], language }
    : { platform: 'android' as const, system: `Android ${version}`, brand: 'Google', model, language }
}

function browserId(): string {
  const known = storage.get('kit.deviceId') as string | undefined
  if (known) return known
  const id = Date.now().toString(36) + Math.random().toString(36).slice(2)
  storage.set('kit.deviceId', id)
  return id
}

export const systemInfo: SystemInfo = shallowReactive({
  ...browserDevice(),
  deviceId: Capacitor.isNativePlatform() ? '' : browserId(),
  ...measure(),
})
const measureAgain = () => void Object.assign(systemInfo, measure())
// Android may tell the page of the bars around it only when it is drawn already.
new ResizeObserver(measureAgain).observe(probe, { box: 'border-box' })
let width = innerWidth
// A phone that is unfolded, or a window that gets narrower. The keyboard changes the height alone.
addEventListener('resize', () => {
  if (innerWidth !== width) measureAgain()
  width = innerWidth
})

export const getSystemInfo = (): SystemInfo => ({ ...systemInfo, ...measure() })

type DeviceInfo = Record<'platform' | 'osVersion' | 'manufacturer' | 'model', string>
type DeviceId = Record<'identifier', string>
/** The native half comes with the package @capacitor/device. */
const askDevice = <Answer>(method: string) => Capacitor.nativePromise<Answer>('Device', method)

/** What only the phone itself knows. Identifies the shopper's phone, so never before the privacy terms are accepted. */
export async function readPhone(): Promise<void> {
  const [info, { identifier }] = await Promise.all([askDevice<DeviceInfo>('getInfo'), askDevice<DeviceId>('getId')])
  const platform = info.platform === 'ios' ? 'ios' : 'android'
  Object.assign(systemInfo, {
    platform,
    system: `${platform === 'ios' ? 'iOS' : 'Android'} ${info.osVersion}`,
    brand: info.manufacturer,
    model: info.model,
    deviceId: identifier,
  } satisfies Partial<SystemInfo>)
}
