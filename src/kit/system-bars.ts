import { Capacitor } from './shell'

/** The app draws beneath the phone's clock and signs: on a dark ground they have to be light. */
export async function showLightSigns(isLight: boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { SystemBars, SystemBarsStyle } = await import('@capacitor/core')
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await SystemBars.setStyle({ style: isLight ? SystemBarsStyle.Dark : SystemBarsStyle.Light })
  // Sets its own style again whenever the phone is turned.
  await StatusBar.setStyle({ style: isLight ? Style.Dark : Style.Light })
}
