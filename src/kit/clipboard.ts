import { Capacitor } from '@capacitor/core'

/** A code may have come as a number, which a phone wouldn't take. */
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

/** Browsers keep their clipboard from pages without a certificate, such as the shop on another machine of the house. */
function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  document.body.append(field)
  field.select()
  document.execCommand('copy')
  field.remove()
}
