/*
 * Opens the combo popup twice with mocked combo data, and checks that the second response doesn't
 * undo a choice made in the meantime. The popup's frame is a stub that shows its slots at once, so
 * the test itself has to emit `open`, to which the real content responds.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { getProductComboList } from '@/api/product'
import productComboPopup from './productComboPopup.vue'

vi.mock('@/api/product', () => ({ getProductComboList: vi.fn() }))

const mPopup = { emits: ['open'], template: '<div><slot name="body" /><slot name="footer" /></div>' }
const createGoods = (storeMpId: number) => ({
  storeMpId,
  chineseName: `第${storeMpId}件`,
  level: 1,
  num: 1,
  stockNum: 9,
})
const combo = {
  hermesId: 7,
  hermesSubType: 1102,
  stockNum: 9,
  mainProductInfo: createGoods(1),
  productList: [2, 3].map(createGoods),
}

test('a part chosen in a reopened combo popup stays chosen when the new response arrives', async () => {
  vi.mocked(getProductComboList).mockResolvedValue({ code: '0', data: { comboList: [combo] } } as never)
  const popup = mount(productComboPopup, {
    props: { visible: true, storeMpId: 1, hermesId: 7, type: 'confirm', checked: [{ storeMpId: 2, num: 1 }] },
    global: { stubs: { mPopup } },
  })
  const emitOpen = () => popup.getComponent(mPopup).vm.$emit('open')
  const checkedStates = () => popup.findAll('[role=checkbox]').map((box) => box.attributes('aria-checked'))
  emitOpen()
  await flushPromises()
  // Only parts 2 and 3 have a checkbox. Part 2 is checked because it was passed in `checked`.
  expect(checkedStates()).toEqual(['true', 'false'])

  emitOpen()
  // The click follows the second opening without flushing promises first, so that the choice is
  // made while the popup is still reloading.
  await popup.findAll('[role=checkbox]')[1].trigger('click')
  await flushPromises()
  expect(checkedStates()).toEqual(['true', 'true'])
})
