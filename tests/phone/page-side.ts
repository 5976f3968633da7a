import type { NativePlugin, Platform } from './native-sources'

// These functions run in the page: the first before the phone's bridge, the second after it. They know nothing from outside.

/** Carries the app's calls to the phone, and its answers back. */
export function openWay(platform: Platform) {
  const page = window as any
  const listeners: any[] = []
  async function take(call: any) {
    const { pluginId, methodName, options, callbackId } = call
    if (!methodName || pluginId === 'Console') return
    if (methodName === 'addListener') return void listeners.push(call)
    if (methodName === 'removeListener') {
      const place = listeners.findIndex((known) => known.callbackId === options.callbackId)
      return void (place < 0 || listeners.splice(place, 1))
    }
    page.Capacitor.fromNative({ callbackId, pluginId, methodName, ...(await page.askPhone(call)) })
  }
  if (platform === 'ios') page.webkit = { messageHandlers: { bridge: { postMessage: take } } }
  else page.androidBridge = { postMessage: (text: string) => take(JSON.parse(text)) }
  page.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
  page.tellApp = (plugin: string, event: string, data: object) => {
    const heard = listeners.filter(({ pluginId, options }) => pluginId === plugin && options.eventName === event)
    for (const { callbackId } of heard) page.Capacitor.fromNative({ callbackId, success: true, save: true, data })
    return heard.length > 0
  }
}

/** Tells the page what the phone can do. What it can't do fails within the page, where few callers tell of it. */
export function announce(plugins: NativePlugin[]) {
  const page = window as any
  const { Capacitor } = page
  let Exception = Capacitor.Exception
  Object.defineProperty(Capacitor, 'Exception', {
    get: () => Exception,
    set(own) {
      Exception = own
      Object.defineProperty(own.prototype, 'code', {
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
