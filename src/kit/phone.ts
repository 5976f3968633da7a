import { openInSystemApp } from './apps'

/**
 * Passes a phone number to the system as a `tel:` address.
 */
export function callPhone(number: string | number): Promise<void> {
  // Spaces and hyphens are dropped: "010-12 34" becomes "tel:0101234".
  const url = `tel:${String(number).replace(/[^\d+*#,]/g, '')}`
  return openInSystemApp(url, '此设备无法拨打电话', { title: '拨打电话', content: String(number), confirmText: '呼叫' })
}
