/*
 * Checks that the return address in the link to Alipay uses a scheme that is listed for the same
 * platform, so that the phone can lead the shopper back.
 */
import { expect, test, vi } from 'vitest'
import { openOtherApp } from '@/kit/apps'
import { systemInfo } from '@/kit/system'
import { linkSchemes } from '../../../scripts/link-schemes.mjs'
import { pay } from './pay'

vi.mock('@/kit/apps', () => ({ openOtherApp: vi.fn(async () => true) }))

test.each(['android', 'ios'] as const)('Alipay leads back to the app on %s', async (platform) => {
  systemInfo.platform = platform
  // Not awaited, since `pay` never resolves. It calls `openOtherApp` before its first pause, so
  // the link can be read on the next line.
  void pay('alipay', { paymentMessage: { data: '{"miniprogramPayInfo_VSP":{"cusid":"1"}}' } })
  const [, returnUrl] = /&thirdPartSchema=([^&]*)&/.exec(vi.mocked(openOtherApp).mock.lastCall![0])!
  expect(linkSchemes[platform].map((scheme) => `${scheme}://`)).toContain(decodeURIComponent(returnUrl))
})
