import { Capacitor } from './shell'

/** Calls `handler` when the phone's back key is pressed. If `handler` returns false, the app closes. */
export async function onBackKey(handler: () => boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => {
    if (!handler()) void App.exitApp()
  })
}
