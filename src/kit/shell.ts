interface Shell {
  getPlatform(): string
  isNativePlatform(): boolean
  /** Calls the native half of a plugin directly, without loading the plugin's npm package first. */
  nativePromise<Answer>(plugin: string, method: string, options?: object): Promise<Answer>
}

/**
 * Bridge to the phone app that shows our pages. The phone app creates it before the first script runs. Browsers have
 * none, and get this small replacement, so that the first script doesn't need the whole package `@capacitor/core`.
 */
export const Capacitor: Shell = (window as { Capacitor?: Shell }).Capacitor ?? {
  getPlatform: () => 'web',
  isNativePlatform: () => false,
  nativePromise: (plugin) => Promise.reject(new Error(`${plugin}: no phone`)),
}
