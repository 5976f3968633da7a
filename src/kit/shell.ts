interface Shell {
  getPlatform(): string
  isNativePlatform(): boolean
}

/**
 * The phone app around our pages, which stands there before the first script runs. A browser has none, and needn't load
 * the bridge to it.
 */
export const Capacitor: Shell = (window as { Capacitor?: Shell }).Capacitor ?? {
  getPlatform: () => 'web',
  isNativePlatform: () => false,
}
