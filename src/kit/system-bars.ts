import { Capacitor } from './shell'

/**
 * Before 140, Android's web views don't reach beneath the phone's bars: the ground there follows the phone's own night
 * mode, and so must the signs.
 */
const isBeneathBars = () => !(Number(/Android.*Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140)

/** The app draws beneath the phone's clock and signs: on a dark ground they have to be light. */
export async function showLightSigns(isLight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const style = isBeneathBars() ? (isLight ? 'DARK' : 'LIGHT') : 'DEFAULT'
  await Capacitor.nativePromise('SystemBars', 'setStyle', { style })
}
