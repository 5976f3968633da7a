import { Capacitor } from './shell'

/** Browsers and iPhones have a menu for a picture that is held, but not the web view of an Android phone. */
export async function offerPictureMenu(event: Event): Promise<void> {
  const { target } = event
  if (Capacitor.getPlatform() !== 'android' || !(target instanceof HTMLImageElement) || !target.currentSrc) return
  event.preventDefault()
  const { offerToSave } = await import('./save-picture')
  await offerToSave(target.currentSrc)
}
