import { Capacitor, registerPlugin } from '@capacitor/core'
import type { LocalNotificationsPlugin } from '@capacitor/local-notifications'
import type { AndroidSettings, IOSSettings, NativeSettingsPlugin } from 'capacitor-native-settings'
import { onAppVisibility } from './app-visibility'
import { ContactsBook } from './contacts-book'
import { showAppDialog } from './feedback'

export type PermissionKind = 'location' | 'camera' | 'microphone' | 'album' | 'notifications' | 'contacts'

/**
 * Answer to a request for a permission. After `refused`, the shopper can be asked again. After `blocked`, only the
 * phone's settings can change the permission.
 */
type PermissionAnswer = 'granted' | 'refused' | 'blocked'

const NativeSettings = registerPlugin<NativeSettingsPlugin>('NativeSettings')
const LocalNotifications = registerPlugin<LocalNotificationsPlugin>('LocalNotifications')

type PermissionMethod = 'checkPermissions' | 'requestPermissions'

/**
 * Checks the permission for the camera or the photos, or asks for it. Only one is requested at a time: Android refuses
 * both if the phone lacks one of them.
 */
async function checkOrRequestCamera(kind: 'camera' | 'photos', method: PermissionMethod): Promise<string> {
  const { Camera } = await import('@capacitor/camera')
  // Android needs no permission for picking photos, and never responds to a request for that alone.
  const isAlwaysGranted = kind === 'photos' && Capacitor.getPlatform() === 'android'
  const mustRequest = method === 'requestPermissions' && !isAlwaysGranted
  return (await (mustRequest ? Camera.requestPermissions({ permissions: [kind] }) : Camera.checkPermissions()))[kind]
}

async function checkOrRequestOnPhone(kind: PermissionKind, method: PermissionMethod): Promise<string> {
  if (kind === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return (await Geolocation[method]()).coarseLocation // an approximate position is enough
  }
  if (kind === 'notifications') return (await LocalNotifications[method]()).display
  if (kind === 'contacts') return (await ContactsBook[method]()).contacts
  if (kind === 'microphone') return browserPermissionState(kind)
  return checkOrRequestCamera(kind === 'camera' ? kind : 'photos', method)
}

/**
 * Returns the state of a permission as the browser reports it, without asking the shopper. On phones, this is used for
 * the microphone. Pictures need no permission in a browser, since they come from its file chooser.
 */
async function browserPermissionState(kind: PermissionKind): Promise<string> {
  if (kind === 'camera' || kind === 'album') return 'granted'
  const name = (kind === 'location' ? 'geolocation' : kind) as PermissionName
  return (await navigator.permissions.query({ name })).state
}

async function checkOrRequestPermission(kind: PermissionKind, method: PermissionMethod): Promise<string> {
  try {
    return await (Capacitor.isNativePlatform() ? checkOrRequestOnPhone(kind, method) : browserPermissionState(kind))
  } catch {
    return 'denied' // the phone lacks this feature, or it is switched off
  }
}

const isGranted = (state: string) => state === 'granted' || state === 'limited'

export const hasPermission = async (kind: PermissionKind): Promise<boolean> =>
  isGranted(await checkOrRequestPermission(kind, 'checkPermissions'))

export async function requestPermission(kind: PermissionKind): Promise<PermissionAnswer> {
  const state = await checkOrRequestPermission(kind, 'requestPermissions')
  if (isGranted(state)) return 'granted'
  return state === 'denied' ? 'blocked' : 'refused'
}

/**
 * Asks for a permission that the shopper's action can't do without, and returns whether it is granted. If the shopper
 * has refused for good, phones don't ask again: a dialog shows `reason`, and leads to the phone's settings.
 */
export async function ensurePermission(kind: PermissionKind, reason: string): Promise<boolean> {
  const wasRefused = (await checkOrRequestPermission(kind, 'checkPermissions')) === 'denied'
  const outcome = await requestPermission(kind)
  if (outcome !== 'blocked' || !wasRefused) return outcome === 'granted'
  if (!(await showAppDialog({ title: '权限设置', content: reason, confirmText: '去设置' }))) return false
  await openSetting()
  return hasPermission(kind)
}

/**
 * Opens the app's page in the phone's settings. Resolves when the shopper has returned, and says whether the app may
 * now use the position and the camera. If the app can't open the settings, a dialog asks the shopper to do so.
 */
export async function openSetting(): Promise<{ authSetting: Record<string, boolean> }> {
  if (Capacitor.isPluginAvailable('NativeSettings')) {
    const returned = waitUntilAppVisible()
    await NativeSettings.open({
      optionAndroid: 'application_details' as AndroidSettings.ApplicationDetails,
      optionIOS: 'app' as IOSSettings.App,
    })
    await returned
  } else {
    const content = '请在手机或浏览器的设置中，为 Lumeno 打开所需的权限，然后回到这里。'
    await showAppDialog({ title: '权限设置', content, confirmText: '我已设置', showCancel: false })
  }
  return {
    authSetting: {
      'scope.userLocation': await hasPermission('location'),
      'scope.camera': await hasPermission('camera'),
    },
  }
}

const waitUntilAppVisible = () =>
  new Promise<void>((resolve) => {
    const stop = onAppVisibility((isShown) => {
      if (!isShown) return
      stop()
      resolve()
    })
  })
