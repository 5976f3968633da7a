import { needsPrivacyTerms } from './privacy-terms'
import { Capacitor } from './shell'
import { restoreStorage } from './storage'
import { loadPhoneData } from './system'

/**
 * Prepares the phone before the first page opens: its storage, the privacy terms and the data about the phone. In a
 * browser there is nothing to prepare.
 */
export async function preparePhone(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  await restoreStorage()
  if (needsPrivacyTerms()) await (await import('./privacy')).askToAcceptPrivacyTerms()
  await loadPhoneData()
}
