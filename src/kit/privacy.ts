import { openDialog } from './open-dialog'
import { acceptPrivacyTerms } from './privacy-terms'

/**
 * Asks the shopper to accept the privacy terms, and resolves when they do. After a refusal the app closes, since it
 * can't work without them.
 */
export async function askToAcceptPrivacyTerms(): Promise<void> {
  const { default: PrivacyPrompt } = await import('./PrivacyPrompt.vue')
  if (await openDialog<boolean>(PrivacyPrompt)) return acceptPrivacyTerms()
  const { App } = await import('@capacitor/app')
  await App.exitApp()
  // This promise never resolves. The app is still open for a moment, and must not read the phone's data without
  // consent.
  await new Promise(() => {})
}
