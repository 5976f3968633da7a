import { Capacitor } from './shell'

/** Browsers and iPhones have a menu for a picture that is held, but not the web view of an Android phone. */
export async function offerPictureMenu(event: PointerEvent): Promise<void> {
  const { target } = event
  if (Capacitor.getPlatform() !== 'android' || !(target instanceof HTMLImageElement) || !target.currentSrc) return
  event.preventDefault()
  // The finger still lies there, and must not draw what is beneath the menu.
  target.dispatchEvent(new PointerEvent('pointercancel', { pointerId: event.pointerId, bubbles: true }))
  const { offerToSave } = await import('./save-picture')
  await offerToSave(target.currentSrc)
}
