/*
 * Checks which addresses `openFile` passes to the browser, and that a refused one shows a message
 * instead.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { openFile } from './open-file'
import { apiBaseUrl } from './settings'

afterEach(() => {
  vi.restoreAllMocks()
  // The toast outlives a case, and could let the next refusal pass without a message of its own.
  feedback.toast = undefined
})

test.each([
  ['/invoice.pdf', new URL('/invoice.pdf', apiBaseUrl).href],
  ['https://files.example/invoice.pdf?code=1', 'https://files.example/invoice.pdf?code=1'],
  ['http://files.example/invoice.pdf', undefined],
  ['javascript:alert(1)', undefined],
])('the file at %s opens as %s', (url, opened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  openFile(url)
  expect(open.mock.calls[0]?.[0]).toBe(opened)
  expect(feedback.toast?.title).toBe(opened ? undefined : '打开失败，请稍后重试')
})
