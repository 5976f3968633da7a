import { openDialog } from './open-dialog'
import { storage } from './storage'

/** Raised when the terms change, so that every shopper is asked again. */
const version = '3'

export const isPrivacyAccepted = (): boolean => storage.get('kit.privacy') === version

/** Resolves when the shopper accepts, and never after a refusal: the app has no way to work without, so it closes. */
export async function askForPrivacy(): Promise<void> {
  const { default: PrivacyPrompt } = await import('./PrivacyPrompt.vue')
  if (await openDialog<boolean>(PrivacyPrompt)) return storage.set('kit.privacy', version)
  const { App } = await import('@capacitor/app')
  await App.exitApp()
  await new Promise(() => {}) // the phone lets us run for a moment yet
}
