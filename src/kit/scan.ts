import { Capacitor } from '@capacitor/core'
import { showToast } from './feedback'
import { addTopLayer } from './pages'
import { ensurePermission } from './permissions'
import { openSheet } from './sheet'

export interface ScanResult {
  /** Outcome of the scan: "scanCode:ok" if a code was read, otherwise "scanCode:fail cancel". */
  errMsg: string
  result: string
  /**
   * "WX_CODE" if the code contains the path of a page, as the codes of the mini-program do. Otherwise the scanner's
   * number for the code's format, or an empty text if the shopper has typed the code.
   */
  scanType: string
  /** Path of the page with its query, if the code contains one. */
  path: string
}

/** Whether the code contains the path of a page. The scanner doesn't report this, so the text decides. */
const isPagePath = (text: string) => /^\/?pages\//.test(text)

const scanResultOf = (result = '', scanType = ''): ScanResult => ({
  errMsg: result ? 'scanCode:ok' : 'scanCode:fail cancel',
  result,
  scanType: isPagePath(result) ? 'WX_CODE' : scanType,
  path: isPagePath(result) ? result : '',
})

/** Scans a barcode or QR code with the camera. In a browser, the shopper can also type the code. */
export async function scanCode(): Promise<ScanResult> {
  if (Capacitor.isNativePlatform()) {
    const mayScan = await ensurePermission('camera', '请在手机的设置中允许 Lumeno 使用相机，以便扫码')
    return mayScan ? scanWithCamera() : scanResultOf()
  }
  const camera = '使用摄像头'
  const text = await openSheet({ title: '扫一扫', field: '输入条码或二维码的内容', choices: [camera] })
  if (text !== camera) return scanResultOf(text)
  if (await canOpenCamera()) return scanInBrowser()
  showToast({ title: '没有可用的摄像头' })
  return scanResultOf()
}

async function scanWithCamera(): Promise<ScanResult> {
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
  try {
    const { ScanResult, format } = await CapacitorBarcodeScanner.scanBarcode({
      hint: CapacitorBarcodeScannerTypeHint.ALL,
      scanInstructions: '将条码或二维码放入框内',
    })
    return scanResultOf(ScanResult, String(format))
  } catch {
    return scanResultOf()
  }
}

/**
 * Scans a code in a browser. The scanner is a part of the document there, so the back key has to close it instead of
 * the page.
 */
async function scanInBrowser(): Promise<ScanResult> {
  await import('./scan-in-browser.css')
  const removeTopLayer = addTopLayer(() => {
    const closeButton = document.getElementById('cap-os-barcode-scanner-close-button')
    if (closeButton?.getClientRects().length) closeButton.click()
  })
  return scanWithCamera().finally(removeTopLayer)
}

/**
 * Whether the browser has a camera whose picture is at least 576 px high. With any other camera, or none, the scanner
 * would never respond.
 */
async function canOpenCamera(): Promise<boolean> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: { height: { min: 576 } } })
    for (const track of stream.getTracks()) track.stop()
    return true
  } catch {
    return false
  }
}
