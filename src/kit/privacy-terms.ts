import { Capacitor } from './shell'
import { storage } from './storage'

/** Version of the privacy terms. If this version is raised, all shoppers on Android have to accept them again. */
const version = '3'

/**
 * Whether a shopper on Android still has to accept the privacy terms. Until then, the app may neither read the phone's
 * data nor send requests. On iPhones, shoppers accept the terms in the App Store.
 */
export const needsPrivacyTerms = (): boolean =>
  Capacitor.getPlatform() === 'android' && storage.get('kit.privacy') !== version

export const acceptPrivacyTerms = (): void => storage.set('kit.privacy', version)
