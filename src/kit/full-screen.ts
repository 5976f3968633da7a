import { Capacitor } from './shell'

/** In the web view of an Android app a video stays where it is, whatever its button promises. */
export const hasFullScreen = (): boolean => Capacitor.getPlatform() !== 'android'
