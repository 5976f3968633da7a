/*
 * Checks the target that the dialog for a new group names, and the order of its events once the
 * shopper confirms.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import mModal from '@/components/layer/mModal.vue'
import communityGrouponCommanderPopup from './communityGrouponCommanderPopup.vue'

// Without any props, the dialog falls back to an amount of 0 in yuan.
test.each([
  [{ orderDeliveryInfo: 3, orderDistributionRule: 2 }, '合计3单即可成团'],
  [{}, '合计0元即可成团'],
])('a captain sees the target that a new group has to reach: %o', (props, text) => {
  // The stub draws only the modal's slot, which contains the text.
  const popup = mount(communityGrouponCommanderPopup, {
    props: { modelValue: true, ...props },
    global: { stubs: { mModal: { template: '<div><slot /></div>' } } },
  })
  expect(popup.text()).toContain(text)
})

test('confirming a new group closes the dialog before the share sheet opens', () => {
  const emitted: string[] = []
  // Both handlers write to one array, which thereby records their order.
  const popup = mount(communityGrouponCommanderPopup, {
    props: {
      modelValue: true,
      'onUpdate:modelValue': () => emitted.push('closed'),
      onShowShare: () => emitted.push('share'),
    },
    global: { stubs: { mModal: true } },
  })
  // The stub has no button to click, so the event is emitted on it directly.
  popup.findComponent(mModal).vm.$emit('confirm')
  expect(emitted).toEqual(['closed', 'share'])
})
