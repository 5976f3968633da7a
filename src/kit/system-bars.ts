import { Capacitor } from './shell'

/** The app draws beneath the phone's clock and signs: on a dark ground they have to be light. */
export async function showLightSigns(isLight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  await Capacitor.nativePromise('SystemBars', 'setStyle', { style: isLight ? 'DARK' : 'LIGHT' })
}
