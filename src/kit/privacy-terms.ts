import { Capacitor } from './shell'
import { storage } from './storage'

/** Raised when the terms change, so that every shopper is asked again. */
const version = '3'

/** Until they are accepted, the app may ask nothing of the phone and of the back end. An iPhone's owner accepts them in its store. */
export const needsPrivacyTerms = (): boolean =>
  Capacitor.getPlatform() === 'android' && storage.get('kit.privacy') !== version

export const acceptPrivacyTerms = (): void => storage.set('kit.privacy', version)
