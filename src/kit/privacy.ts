import { openDialog } from './open-dialog'
import { acceptPrivacyTerms } from './privacy-terms'

/** Resolves when the shopper accepts, and never after a refusal: the app has no way to work without, so it closes. */
export async function askForPrivacy(): Promise<void> {
  const { default: PrivacyPrompt } = await import('./PrivacyPrompt.vue')
  if (await openDialog<boolean>(PrivacyPrompt)) return acceptPrivacyTerms()
  const { App } = await import('@capacitor/app')
  await App.exitApp()
  await new Promise(() => {}) // the phone lets us run for a moment yet
}
