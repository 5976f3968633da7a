import { Capacitor } from './shell'

/**
 * Whether the app draws beneath the phone's status bar. Android's web views before version 140 don't. Their status bar
 * follows the phone's own night mode, so its clock and icons must do the same.
 */
const isBeneathBars = () => !(Number(/Android.*Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140)

/**
 * Makes the clock and icons of the phone's status bar light or dark. The app draws the background beneath them, so they
 * have to be light on a dark page.
 */
export async function showLightSigns(isLight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const style = isBeneathBars() ? (isLight ? 'DARK' : 'LIGHT') : 'DEFAULT'
  await Capacitor.nativePromise('SystemBars', 'setStyle', { style })
}
