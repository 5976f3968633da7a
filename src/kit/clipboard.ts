import { Capacitor } from '@capacitor/core'

/**
 * Copies a text or a code to the clipboard. Some services send codes as numbers. These are converted to text, since
 * phones refuse to copy numbers.
 */
export async function setClipboard(code: string | number): Promise<void> {
  const text = String(code)
  if (Capacitor.isNativePlatform()) {
    const { Clipboard } = await import('@capacitor/clipboard')
    return Clipboard.write({ string: text })
  }
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    copyBySelection(text)
  }
}

/**
 * Copies a text by selecting it in a temporary field. Browsers allow `navigator.clipboard` only with https, but the
 * shop may also be opened from another computer of the local network, without https.
 */
function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  document.body.append(field)
  field.select()
  document.execCommand('copy')
  field.remove()
}
