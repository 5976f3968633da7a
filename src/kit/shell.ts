interface Shell {
  getPlatform(): string
  isNativePlatform(): boolean
  /** Asks a plugin's native half straight away. The package around it would have to be fetched first. */
  nativePromise<Answer>(plugin: string, method: string, options?: object): Promise<Answer>
}

/**
 * The phone app around our pages, which stands there before the first script runs. A browser has none, and needn't load
 * the bridge to it.
 */
export const Capacitor: Shell = (window as { Capacitor?: Shell }).Capacitor ?? {
  getPlatform: () => 'web',
  isNativePlatform: () => false,
  nativePromise: (plugin) => Promise.reject(new Error(`${plugin}: no phone`)),
}
