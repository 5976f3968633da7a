import { needsPrivacyTerms } from './privacy-terms'
import { Capacitor } from './shell'
import { restoreStorage } from './storage'
import { loadPhoneData } from './system'

/**
 * Restores the phone app's storage, asks the shopper to accept the privacy terms, and loads data about the phone. Must
 * end before the first page opens. Does nothing in a browser.
 */
export async function preparePhone(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  await restoreStorage()
  if (needsPrivacyTerms()) await (await import('./privacy')).askToAcceptPrivacyTerms()
  await loadPhoneData()
}
