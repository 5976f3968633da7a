import { needsPrivacyTerms } from './privacy-terms'
import { Capacitor } from './shell'
import { restoreStorage } from './storage'
import { readPhone } from './system'

/** What a phone must have ready before the first page. A browser has it all from the start. */
export async function startKit(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  await restoreStorage()
  if (needsPrivacyTerms()) await (await import('./privacy')).askForPrivacy()
  await readPhone()
}
