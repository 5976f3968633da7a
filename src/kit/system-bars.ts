import { Capacitor } from './shell'

/** The app draws beneath the phone's clock and signs: at night they have to be light. */
export async function showNightBars(isNight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { SystemBars, SystemBarsStyle } = await import('@capacitor/core')
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await SystemBars.setStyle({ style: isNight ? SystemBarsStyle.Dark : SystemBarsStyle.Light })
  // Sets its own style again whenever the phone is turned.
  await StatusBar.setStyle({ style: isNight ? Style.Dark : Style.Light })
}
