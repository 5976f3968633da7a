/*
 * Checks that shoppers can't get around the question about privacy, neither by closing the dialog
 * nor by refusing. The prompt is mounted by itself in the first test, while the second replaces
 * the dialog by a fixed answer and reads the result from the stored consent.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { openDialog } from './open-dialog'
import { askToAcceptPrivacyTerms } from './privacy'
import { needsPrivacyTerms } from './privacy-terms'
import PrivacyPrompt from './PrivacyPrompt.vue'

const exitApp = vi.hoisted(() => vi.fn(async () => {}))
vi.mock('@capacitor/app', () => ({ App: { exitApp } }))
// The terms are only needed on Android, so any other platform would make `needsPrivacyTerms` false
// from the start.
vi.mock('./shell', () => ({
  Capacitor: { getPlatform: () => 'android', isNativePlatform: () => true, nativePromise: async () => ({}) },
}))
vi.mock('./open-dialog', () => ({ openDialog: vi.fn<typeof openDialog>() }))

test('the dialog about privacy opens again if Escape closes it', async () => {
  const showModal = vi.spyOn(HTMLDialogElement.prototype, 'showModal').mockImplementation(() => {})
  const prompt = mount(PrivacyPrompt)
  await prompt.get('dialog').trigger('close')
  expect(showModal).toHaveBeenCalledTimes(2)
  expect(prompt.emitted('answer')).toBeUndefined()
})

test('refusing the privacy terms closes the app, and the start doesn’t continue', async () => {
  const goesOn = vi.fn()
  vi.mocked(openDialog).mockResolvedValueOnce(false)
  // Not awaited, since this promise never resolves after a refusal and the test would hang.
  void askToAcceptPrivacyTerms().then(goesOn)
  await vi.waitFor(() => expect(exitApp).toHaveBeenCalled())
  // Gives a wrongly resolved promise time to call `goesOn`. Without this pause, the next check
  // could pass too early.
  await new Promise((resolve) => setTimeout(resolve))
  expect(goesOn).not.toHaveBeenCalled()
  expect(needsPrivacyTerms()).toBe(true)

  vi.mocked(openDialog).mockResolvedValueOnce(true)
  await askToAcceptPrivacyTerms()
  expect(needsPrivacyTerms()).toBe(false)
})
