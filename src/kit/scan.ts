import { Capacitor } from '@capacitor/core'
import { showToast } from './feedback'
import { coverPage } from './pages'
import { needPermission } from './permissions'
import { openSheet } from './sheet'

export interface ScanResult {
  /** "scanCode:ok" when a code was read. */
  errMsg: string
  result: string
  /** "WX_CODE" for a code that names a page, as those of the mini-program do. */
  scanType: string
  /** That page, with its query. */
  path: string
}

/** The scanner gives nothing but the text, so that has to tell what kind of code it was. */
const namesPage = (text: string) => /^\/?pages\//.test(text)

const answer = (result = '', scanType = ''): ScanResult => ({
  errMsg: result ? 'scanCode:ok' : 'scanCode:fail cancel',
  result,
  scanType: namesPage(result) ? 'WX_CODE' : scanType,
  path: namesPage(result) ? result : '',
})

/** Reads any kind of code with the camera. A browser also takes a typed one. */
export async function scanCode(): Promise<ScanResult> {
  if (Capacitor.isNativePlatform()) {
    const mayScan = await needPermission('camera', '请在手机的设置中允许 Lumeno 使用相机，以便扫码')
    return mayScan ? scanWithCamera() : answer()
  }
  const camera = '使用摄像头'
  const text = await openSheet({ title: '扫一扫', field: '输入条码或二维码的内容', choices: [camera] })
  if (text !== camera) return answer(text)
  if (await hasCamera()) return scanInBrowser()
  showToast({ title: '没有可用的摄像头' })
  return answer()
}

async function scanWithCamera(): Promise<ScanResult> {
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
  try {
    const { ScanResult, format } = await CapacitorBarcodeScanner.scanBarcode({
      hint: CapacitorBarcodeScannerTypeHint.ALL,
      scanInstructions: '将条码或二维码放入框内',
    })
    return answer(ScanResult, String(format))
  } catch {
    return answer()
  }
}

/** There the scanner is a part of the document: the back key must close it, not the page beneath. */
async function scanInBrowser(): Promise<ScanResult> {
  await import('./scan-in-browser.css')
  const uncoverPage = coverPage(() => {
    const closeButton = document.getElementById('cap-os-barcode-scanner-close-button')
    if (closeButton?.getClientRects().length) closeButton.click()
  })
  return scanWithCamera().finally(uncoverPage)
}

/** The scanner never answers in a browser without one, or with one of fewer lines than this. */
async function hasCamera(): Promise<boolean> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: { height: { min: 576 } } })
    for (const track of stream.getTracks()) track.stop()
    return true
  } catch {
    return false
  }
}
