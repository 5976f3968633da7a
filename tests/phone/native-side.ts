import { readPermissions, readPlugins, type NativePlugin, type Platform } from './native-sources'
import type { WebRequests } from './web-requests'

/** Response to a call, or a function that returns the response for the call's options. */
export type NativeResponse = object | ((options: any) => unknown)

export interface Call {
  pluginId: string
  methodName: string
  options: any
}

const androidVersion = 35

const models = {
  android: { platform: 'android', osVersion: '15', manufacturer: 'Google', model: 'Pixel 9' },
  ios: { platform: 'ios', osVersion: '18.5', manufacturer: 'Apple', model: 'iPhone17,3' },
}

const makeError = (message: string, code?: string) => Object.assign(new Error(message), { code })

/**
 * Creates a simulated phone, whose owner grants all permissions except those in `refused`. `responses` contains the
 * responses to the app's calls. A call fails if the phone's plugins don't have its method.
 */
export function createNativeSide(platform: Platform, plugins: NativePlugin[], web: WebRequests) {
  const preferences = new Map<string, string>()
  const refused = new Set<string>()
  const faults: string[] = []
  const albums: { name: string; identifier: string }[] = []

  /**
   * Returns a plugin's permissions. They are read from the Android version, since the iPhone's plugins use the same
   * names.
   */
  const permissionsOf = (plugin: string) => readPlugins('android').find(({ name }) => name === plugin)!.permissions

  /** Granted permissions, by their Android names. None is granted before the app has asked. */
  const granted = new Set<string>()

  function permissionStatesOf(plugin: string) {
    const permissionStateOf = (names: string[]) =>
      names.every((name) => granted.has(name))
        ? 'granted'
        : names.some((name) => refused.has(name))
          ? 'denied'
          : 'prompt'
    return Object.fromEntries(
      Object.entries(permissionsOf(plugin)).map(([name, permissions]) => [name, permissionStateOf(permissions)]),
    )
  }

  /**
   * Asks the phone's owner for permissions, and returns whether all are granted. Android refuses the whole request if
   * the app's manifest lacks one of them.
   */
  function askForPermissions(plugin: string, names = Object.keys(permissionsOf(plugin))) {
    const wanted = names.flatMap((name) => permissionsOf(plugin)[name])
    const declared = readPermissions(androidVersion)
    const missing = wanted.filter((name) => !declared.has(name))
    if (platform === 'android' && missing.length) {
      const message = `Missing the following permissions in AndroidManifest.xml: ${missing.join(', ')}`
      faults.push(`${plugin}: ${message}`)
      throw makeError(message)
    }
    for (const name of wanted) if (!refused.has(name)) granted.add(name)
    return wanted.every((name) => granted.has(name))
  }

  /** Grants all refused permissions, as the phone's owner can do in the settings. */
  function grantRefusedPermissions() {
    for (const name of refused) granted.add(name)
    refused.clear()
  }

  const responses: Record<string, NativeResponse> = {
    'Device.getInfo': models[platform],
    'Device.getId': { identifier: 'a1b2c3d4e5f60718' },
    'Network.getStatus': { connected: true, connectionType: 'wifi' },
    'Preferences.keys': () => ({ keys: [...preferences.keys()] }),
    'Preferences.get': ({ key }) => ({ value: preferences.get(key) ?? null }),
    'Preferences.set': ({ key, value }) => void preferences.set(key, value),
    'Preferences.remove': ({ key }) => void preferences.delete(key),
    'CapacitorHttp.request': web.send,
    'CapacitorHttp.get': web.send,
    'CapacitorCookies.setCookie': ({ url, key, value }) => web.setCookie(url, `${key}=${value}`),
    'CapacitorCookies.deleteCookie': ({ url, key }) => web.setCookie(url, `${key}=`),
    'CapacitorCookies.clearAllCookies': web.clearCookies,
    'Geolocation.getCurrentPosition'() {
      if (!askForPermissions('Geolocation', ['location']))
        throw makeError('Location permission request was denied.', 'OS-PLUG-GLOC-0003')
      return { coords: { latitude: 31.2304, longitude: 121.4737, accuracy: 12 } }
    },
    'Contacts.pickContact'() {
      if (!askForPermissions('Contacts')) throw makeError('Permission is required to access contacts.')
      return { contact: { name: { display: '李雷' }, phones: [{ number: '139 1234 5678' }] } }
    },
    'CapacitorBarcodeScanner.scanBarcode': { ScanResult: '6901234567892', format: 5 },
    'Filesystem.readdir': { files: [] },
    'Media.getAlbums': () => ({ albums }),
    'Media.createAlbum': ({ name }) => void albums.push({ name, identifier: `/media/${name}` }),
    'Media.savePhoto'({ albumIdentifier }) {
      const albumExists = albums.some(({ identifier }) => identifier === albumIdentifier)
      if (platform === 'android' && !albumExists)
        throw makeError('Album identifier does not exist, use getAlbums() to get')
    },
  }

  const hasMethod = ({ pluginId, methodName }: Call) =>
    plugins.some(({ name, methods }) => name === pluginId && methods.some(({ name }) => name === methodName))

  async function handleCall(call: Call): Promise<unknown> {
    const { pluginId, methodName, options } = call
    if (!hasMethod(call))
      throw makeError(`"${pluginId}.${methodName}" is not implemented on ${platform}`, 'UNIMPLEMENTED')
    const response = responses[`${pluginId}.${methodName}`]
    if (response) return typeof response === 'function' ? response(options) : response
    if (methodName === 'requestPermissions') askForPermissions(pluginId, options.permissions)
    return /^(check|request)Permissions$/.test(methodName) && permissionStatesOf(pluginId)
  }

  async function respondToCall(call: Call) {
    try {
      return { success: true, data: (await handleCall(call)) || {} }
    } catch (error) {
      const { message, code } = error as ReturnType<typeof makeError>
      return { success: false, error: { message, code } }
    }
  }

  return { responses, preferences, refused, grantRefusedPermissions, faults, respondToCall }
}
