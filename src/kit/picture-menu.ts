import { Capacitor } from './shell'

/**
 * Offers to save a picture on which the shopper holds a finger. Browsers and iPhones have a menu for this, but the web
 * view of Android apps has none.
 */
export async function offerPictureMenu(event: PointerEvent): Promise<void> {
  const { target } = event
  if (Capacitor.getPlatform() !== 'android' || !(target instanceof HTMLImageElement) || !target.currentSrc) return
  event.preventDefault()
  // Ends the touch for the page. The finger is still down, and would otherwise drag the page beneath the menu.
  target.dispatchEvent(new PointerEvent('pointercancel', { pointerId: event.pointerId, bubbles: true }))
  const { offerToSavePicture } = await import('./save-picture')
  await offerToSavePicture(target.currentSrc)
}
