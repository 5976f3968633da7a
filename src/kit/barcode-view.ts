import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'

export interface BarcodeView {
  /** Rejects where the phone has no lamp. */
  setTorch(isOn: boolean): Promise<void>
  close(): Promise<void>
}

/** Shows what the camera sees in a page's own element, and tells every code that comes into sight. */
export async function openBarcodeView(element: HTMLElement, marked: (text: string) => void): Promise<BarcodeView> {
  const { Html5Qrcode, Html5QrcodeSupportedFormats: format } = await import('html5-qrcode')
  const formatsToSupport = [format.QR_CODE, format.EAN_8, format.EAN_13]
  const reader = new Html5Qrcode(element.id, { formatsToSupport, verbose: false })
  let latest = ''
  const tell = (text: string) => {
    if (text !== latest) marked((latest = text))
  }
  await reader.start({ facingMode: 'environment' }, { fps: 10 }, tell, () => {})
  return {
    setTorch: (torch) => reader.applyVideoConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }),
    close: () => reader.stop(),
  }
}

/** Without the phone's clock and signs, or the browser's own frame. */
export async function fillScreen(isOn: boolean): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    const bar = SystemBarType.StatusBar
    await (isOn ? SystemBars.hide({ bar }) : SystemBars.show({ bar }))
  } else if (isOn) await document.documentElement.requestFullscreen()
  else if (document.fullscreenElement) await document.exitFullscreen()
}
