import { Capacitor } from '@capacitor/core'
import { showSystemModal } from './feedback'

/** Phones hand the number to their dialler; a browser asks first, since it may have none. */
export async function callPhone(number: string | number): Promise<void> {
  const mayCall =
    Capacitor.isNativePlatform() ||
    (await showSystemModal({ title: '拨打电话', content: String(number), confirmText: '呼叫' }))
  if (mayCall) location.href = `tel:${String(number).replace(/[^\d+*#,]/g, '')}`
}
