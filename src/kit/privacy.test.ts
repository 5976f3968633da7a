import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import PrivacyPrompt from './PrivacyPrompt.vue'

test('an Escape that closes the question brings it back, since the app waits for the answer', async () => {
  const showModal = vi.spyOn(HTMLDialogElement.prototype, 'showModal').mockImplementation(() => {})
  const prompt = mount(PrivacyPrompt)
  await prompt.get('dialog').trigger('close')
  expect(showModal).toHaveBeenCalledTimes(2)
  expect(prompt.emitted('answer')).toBeUndefined()
})
