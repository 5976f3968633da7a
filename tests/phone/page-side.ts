import type { NativePlugin, Platform } from './native-sources'

// The functions in this file run in the page: `connectToPhone` before Capacitor's bridge loads, `announcePlugins` after
// it. Neither function can use anything that is defined outside of it.

/** Passes the app's calls on to the simulated phone, and the responses back to the app. */
export function connectToPhone(platform: Platform) {
  const page = window as any
  const listeners: any[] = []
  async function handleCall(call: any) {
    const { pluginId, methodName, options, callbackId } = call
    if (!methodName || pluginId === 'Console') return
    if (methodName === 'addListener') return void listeners.push(call)
    if (methodName === 'removeListener') {
      const index = listeners.findIndex((listener) => listener.callbackId === options.callbackId)
      return void (index < 0 || listeners.splice(index, 1))
    }
    page.Capacitor.fromNative({ callbackId, pluginId, methodName, ...(await page.askPhone(call)) })
  }
  if (platform === 'ios') page.webkit = { messageHandlers: { bridge: { postMessage: handleCall } } }
  else page.androidBridge = { postMessage: (text: string) => handleCall(JSON.parse(text)) }
  page.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
  page.tellApp = (plugin: string, event: string, data: object) => {
    const matchingListeners = listeners.filter(
      ({ pluginId, options }) => pluginId === plugin && options.eventName === event,
    )
    for (const { callbackId } of matchingListeners)
      page.Capacitor.fromNative({ callbackId, success: true, save: true, data })
    return matchingListeners.length > 0
  }
}

/**
 * Tells the page which plugins and methods the phone has. Calls of other methods are recorded as faults, since most
 * callers in the app ignore such errors.
 */
export function announcePlugins(plugins: NativePlugin[]) {
  const page = window as any
  const { Capacitor } = page
  let Exception = Capacitor.Exception
  Object.defineProperty(Capacitor, 'Exception', {
    get: () => Exception,
    set(exceptionClass) {
      Exception = exceptionClass
      Object.defineProperty(exceptionClass.prototype, 'code', {
        set(this: Error, value) {
          if (value === 'UNIMPLEMENTED') page.noteFault(this.message)
          if (value) Object.defineProperty(this, 'code', { value })
        },
      })
    },
  })
  Capacitor.PluginHeaders = plugins
  for (const { name, methods } of plugins) {
    const plugin: any = (Capacitor.Plugins[name] = {})
    for (const { name: method, rtype } of methods) {
      plugin[method] =
        rtype === 'promise'
          ? (options: object) => Capacitor.nativePromise(name, method, options)
          : (options: object, callback: unknown) => Capacitor.nativeCallback(name, method, options, callback)
    }
    plugin.addListener = (event: string, callback: unknown) => Capacitor.addListener(name, event, callback)
  }
}
