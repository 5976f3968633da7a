/*
 * Checks which address `imageUrl` returns for the app's own pictures, foreign addresses, code and
 * missing values, on a screen of fixed size.
 */
import { expect, test, vi } from 'vitest'
import { systemInfo } from '@/kit/system'
import { imageUrl } from './image-url'

test.each([
  ['an icon', '/pictures/tea', 36, `${location.origin}/pictures/tea?w=40`],
  ['a small tile', '/pictures/tea', 100, `${location.origin}/pictures/tea?w=120`],
  ['the whole width', '/pictures/tea', 750, `${location.origin}/pictures/tea?w=800`],
  ['a size that is already chosen', '/pictures/tea?w=64', 750, `${location.origin}/pictures/tea?w=64`],
  ['somebody else’s picture', 'https://example.com/tea.jpg', 100, 'https://example.com/tea.jpg'],
  ['code', 'javascript:alert(1)', 100, ''],
  ['markup', 'data:text/html,<script>', 100, ''],
  ['a number', 7 as unknown as string, 100, `${location.origin}/7?w=120`],
  ['nothing', null, 100, ''],
])('returns a URL with a suitable width, or none if it is unsafe: %s', (_, src, width, address) => {
  // The expected widths depend on this screen: 750 rpx fill its 390 px, which are 780 device
  // pixels and give `w=800`. 100 rpx are 52 px, so 104 device pixels, and give `w=120`.
  systemInfo.windowWidth = 390
  vi.stubGlobal('devicePixelRatio', 2)
  expect(imageUrl(src, width)).toBe(address)
})
