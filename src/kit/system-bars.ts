import { Capacitor } from './shell'

/**
 * Whether the app draws the background of the phone's status bar. With Android's web views before version 140, the
 * phone draws this background, light by day and dark in the phone's own night mode. The clock and icons must then suit
 * the phone's background, not the page.
 */
const drawsStatusBarBackground = () => !(Number(/Android.*Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140)

/**
 * Makes the clock and icons of the phone's status bar light for a dark page, and dark for a light page. Has no effect
 * where the phone draws the background beneath them.
 */
export async function setLightStatusBarIcons(isLight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const style = drawsStatusBarBackground() ? (isLight ? 'DARK' : 'LIGHT') : 'DEFAULT'
  await Capacitor.nativePromise('SystemBars', 'setStyle', { style })
}
