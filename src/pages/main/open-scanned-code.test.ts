/*
 * Checks which page a scan opens. `navTo` is mocked, so the tests see the page and its query
 * without any navigation, while the app's list of pages is the real one.
 */
import { expect, test, vi } from 'vitest'
import { navTo } from '@/router/nav-helper'
import { openScannedCode } from './open-scanned-code'

vi.mock('@/router/nav-helper', () => ({ navTo: vi.fn() }))

const scanResult = '/pages/search/scan-result'
// The first case shows that only `scene` is passed on and `mpId` is dropped.
test.each([
  ['pages/product/detail?scene=abc&mpId=9', '/pages/product/detail', { scene: 'abc' }],
  ['pages/product/detail', '/pages/product/detail', {}],
  ['pages/strange/page?scene=abc', scanResult, { id: 'text' }],
])(
  'scanning a mini-program code for %s opens that page, or the scan result if the app has no such page',
  async (path, page, query) => {
    await openScannedCode({ errMsg: 'scanCode:ok', scanType: 'WX_CODE', path, result: 'text' })
    expect(navTo).toHaveBeenLastCalledWith(page, query)
  },
)

test('scanning any other code opens the scan result, and a cancelled scan opens nothing', async () => {
  // Calls from the earlier cases would otherwise make the check for no call fail.
  vi.mocked(navTo).mockClear()
  await openScannedCode({ errMsg: 'scanCode:fail cancel', scanType: '', path: '', result: '' })
  expect(navTo).not.toHaveBeenCalled()
  await openScannedCode({ errMsg: 'scanCode:ok', scanType: 'EAN_13', path: '', result: '6901234567892' })
  expect(navTo).toHaveBeenCalledWith(scanResult, { id: '6901234567892' })
})
