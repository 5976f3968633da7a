import { Capacitor } from './shell'

/** Whether videos can fill the screen. In an Android app they can't, although the player has a button for it. */
export const canVideosFillScreen = (): boolean => Capacitor.getPlatform() !== 'android'
