import { shallowReactive } from 'vue'
import { randomId } from './random-id'
import { Capacitor } from './shell'
import { storage } from './storage'

interface SystemInfo {
  platform: 'ios' | 'android'
  /** Name and version of the system, such as "Android 14". */
  system: string
  brand: string
  model: string
  /**
   * Id of the phone or browser, which stays the same between visits. On phones, it is empty until `loadPhoneData` has
   * run.
   */
  deviceId: string
  language: string
  pixelRatio: number
  statusBarHeight: number
  /** Width of the app in px. In a wide window, the app is a column that is as wide as a phone. */
  windowWidth: number
  windowHeight: number
  /** Height in px of a tab bar that the system draws. Always 0, since the app draws its tab bar itself. */
  windowBottom: number
  screenWidth: number
  screenHeight: number
  /**
   * Area that is free of notches and gesture bars. All numbers are in px. `right` and `bottom` are measured from the
   * left and the top of the screen, as `left` and `top` are.
   */
  safeArea: { top: number; right: number; bottom: number; left: number; width: number; height: number }
}

/**
 * Invisible element that measures the app's width and the safe area, since scripts can read these only through styles.
 */
const probe = document.body.appendChild(document.createElement('i'))
probe.style.cssText =
  'position:fixed;visibility:hidden;width:var(--column);padding:env(safe-area-inset-top) env(safe-area-inset-right) ' +
  'env(safe-area-inset-bottom) env(safe-area-inset-left)'

function measureScreen() {
  const style = getComputedStyle(probe)
  const pixelsOf = (text: string) => parseFloat(text) || 0
  const width = pixelsOf(style.width) || innerWidth
  const [top, right, bottom, left] = [style.paddingTop, style.paddingRight, style.paddingBottom, style.paddingLeft].map(
    pixelsOf,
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
  const saved = storage.get('kit.deviceId') as string | undefined
  if (saved) return saved
  const id = randomId()
  storage.set('kit.deviceId', id)
  return id
}

export const systemInfo: SystemInfo = shallowReactive({
  ...browserDevice(),
  deviceId: Capacitor.isNativePlatform() ? '' : browserId(),
  ...measureScreen(),
})
const updateMeasures = () => void Object.assign(systemInfo, measureScreen())
// Measures again when the safe area changes. Android may report its bars only after the page is drawn.
new ResizeObserver(updateMeasures).observe(probe, { box: 'border-box' })
let width = innerWidth
// Measures again when the width changes, such as on a phone that is unfolded. A change of the height alone is ignored,
// since it comes from the keyboard.
addEventListener('resize', () => {
  if (innerWidth !== width) updateMeasures()
  width = innerWidth
})

export const getSystemInfo = (): SystemInfo => ({ ...systemInfo, ...measureScreen() })

type DeviceInfo = Record<'platform' | 'osVersion' | 'manufacturer' | 'model', string>
type DeviceId = Record<'identifier', string>
/** Calls the phone's plugin for device data. Its native half comes with the package @capacitor/device. */
const callDevicePlugin = <Answer>(method: string) => Capacitor.nativePromise<Answer>('Device', method)

/**
 * Completes `systemInfo` with data that only the phone itself knows, such as its id. They identify the phone, so this
 * must not run before the shopper has accepted the privacy terms.
 */
export async function loadPhoneData(): Promise<void> {
  const [info, { identifier }] = await Promise.all([
    callDevicePlugin<DeviceInfo>('getInfo'),
    callDevicePlugin<DeviceId>('getId'),
  ])
  const platform = info.platform === 'ios' ? 'ios' : 'android'
  Object.assign(systemInfo, {
    platform,
    system: `${platform === 'ios' ? 'iOS' : 'Android'} ${info.osVersion}`,
    brand: info.manufacturer,
    model: info.model,
    deviceId: identifier,
  } satisfies Partial<SystemInfo>)
}
