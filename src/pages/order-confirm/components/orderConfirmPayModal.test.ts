/*
 * Checks that a verified pay password leads to payment only if the sheet is still open when the
 * answer arrives.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { payPasswordResults } from '@/api/verifi'
import mCodeInput from '@/components/form/mCodeInput.vue'
import orderConfirmPayModal from './orderConfirmPayModal.vue'

/**
 * `vi.mock` is moved above the other statements, so the function that its factory uses must be
 * hoisted too.
 */
const validate = vi.hoisted(() => vi.fn())
// The other exports stay real, since the test needs `payPasswordResults` itself.
vi.mock('@/api/verifi', async (load) => ({ ...(await load<object>()), payPasswordValidate: validate }))
vi.mock('../use-checkout', () => ({ useCheckout: () => ({ info: { sessionId: 'a' }, ownAccountTotal: 1 }) }))

test.each([
  ['waits pays', true, [['signature']]],
  ['closes the sheet meanwhile pays nothing', false, undefined],
])('a shopper who has entered the pay password and %s', async (_, visible, paid) => {
  let respond!: (response: object) => void
  // The answer is held back until `respond` is called, which leaves time to close the sheet after
  // the password is entered.
  validate.mockReturnValue(new Promise((resolve) => (respond = resolve)))
  const stubs = { mPopup: { template: '<div><slot /></div>' } }
  const modal = mount(orderConfirmPayModal, { props: { visible: true }, global: { stubs, plugins: [createPinia()] } })
  modal.getComponent(mCodeInput).vm.$emit('update:modelValue', '730519')
  await modal.setProps({ visible })
  respond({ data: { validated: payPasswordResults.right, sign: 'signature' } })
  await flushPromises()
  // `emitted` gives `undefined` for an event that never occurred, which is the expected value for
  // the closed sheet.
  expect(modal.emitted('ok')).toEqual(paid)
})
