import { Capacitor } from '@capacitor/core'
import { showToast } from './feedback'
import { openSheet } from './sheet'

export interface ScanResult {
  /** "scanCode:ok" when a code was read. */
  errMsg: string
  result: string
  scanType: string
  path: string
}

const answer = (result = '', scanType = ''): ScanResult => ({
  errMsg: result ? 'scanCode:ok' : 'scanCode:fail cancel',
  result,
  scanType,
  path: '',
})

/** Reads any kind of code with the camera. A browser also takes a typed one. */
export async function scanCode(): Promise<ScanResult> {
  if (Capacitor.isNativePlatform()) return scanWithCamera()
  const camera = '使用摄像头'
  const text = await openSheet({ title: '扫一扫', field: '输入条码或二维码的内容', choices: [camera] })
  if (text !== camera) return answer(text)
  if (await hasCamera()) return scanWithCamera()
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

/** The scanner never answers in a browser without one. */
async function hasCamera(): Promise<boolean> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true })
    for (const track of stream.getTracks()) track.stop()
    return true
  } catch {
    return false
  }
}
