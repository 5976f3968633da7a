import { watch } from 'vue'
import { router } from './pages'
import { askForPrivacy, isPrivacyAccepted } from './privacy'
import { Capacitor } from './shell'
import { restoreStorage } from './storage'
import { readPhone } from './system'

/** What a phone must have ready before the first page. A browser has it all from the start. */
export async function startKit(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  await restoreStorage()
  if (Capacitor.getPlatform() === 'android' && !isPrivacyAccepted()) {
    await hideSplash()
    await askForPrivacy()
  }
  await readPhone()
  watch(
    () => router.pages.at(-1),
    (page) => page?.on('ready', hideSplash),
    { flush: 'sync', once: true },
  )
  setTimeout(hideSplash, 5000) // a first page that fails must be seen too
}

async function hideSplash() {
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
