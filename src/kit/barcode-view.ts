import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'

export interface BarcodeView {
  /** Switches the phone's lamp on or off. Rejects if the phone has none. */
  setTorch(isOn: boolean): Promise<void>
  close(): Promise<void>
}

/**
 * Shows the camera's picture in `element`, and calls `onCode` with the text of each code that comes into view. The same
 * code isn't reported twice in a row.
 */
export async function openBarcodeView(element: HTMLElement, onCode: (text: string) => void): Promise<BarcodeView> {
  const { Html5Qrcode, Html5QrcodeSupportedFormats: format } = await import('html5-qrcode')
  const formatsToSupport = [format.QR_CODE, format.EAN_8, format.EAN_13]
  const reader = new Html5Qrcode(element.id, { formatsToSupport, verbose: false })
  let latest = ''
  const emitNewCode = (text: string) => {
    if (text !== latest) onCode((latest = text))
  }
  await reader.start({ facingMode: 'environment' }, { fps: 10 }, emitNewCode, () => {})
  return {
    setTorch: (torch) => reader.applyVideoConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }),
    close: () => reader.stop(),
  }
}

/** Hides the phone's status bar, or shows it again. In a browser, lets the page fill the whole screen, or ends this. */
export async function setFullScreen(isOn: boolean): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    const bar = SystemBarType.StatusBar
    await (isOn ? SystemBars.hide({ bar }) : SystemBars.show({ bar }))
  } else if (isOn) await document.documentElement.requestFullscreen()
  else if (document.fullscreenElement) await document.exitFullscreen()
}
