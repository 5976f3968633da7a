import { Capacitor } from './shell'

/** The phone's own back key; when the handler answers false, the app closes. */
export async function onBackKey(handler: () => boolean): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => {
    if (!handler()) void App.exitApp()
  })
}
