/*
 * Mounts `CardBindTip` with a card and confirms it through the `confirm` event of its `mModal`,
 * without looking for a button. What happened is read from the calls of `bind` and of the router's
 * `replace`, and from the `update:modelValue` events. No parent writes these events back to the
 * props, so `modelValue` stays true and a test can confirm twice.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import mModal from '@/components/layer/mModal.vue'
import CardBindTip from './CardBindTip.vue'

/**
 * As the app's `errorHandler`, it receives the error of a rejected `bind`, which would otherwise
 * surface outside the test.
 */
const showError = vi.fn()
const replace = vi.spyOn(router, 'replace').mockResolvedValue()

function mountDialog(item: object, bind = vi.fn(async () => {})) {
  const props = {
    item,
    text: 'ABCD',
    title: '礼品卡绑定',
    bind,
    listPage: 'MyGiftCardIndex',
    modelValue: true,
  } as const
  const tip = mount(CardBindTip, {
    props,
    slots: { default: ({ invalid }: any) => (invalid ? '灰色' : '彩色') },
    global: { config: { errorHandler: showError } },
  })
  const modal = tip.getComponent(mModal)
  const tapConfirm = async () => {
    modal.vm.$emit('confirm')
    await flushPromises()
  }
  return { tip, bind, confirm: tapConfirm, title: modal.props('params')!.title }
}

test.each([
  [{ hasBind: 1, expired: 0 }, '该卡已被绑定', '彩色'],
  [{ hasBind: 1, expired: 1 }, '该卡已被绑定', '彩色'],
  [{ hasBind: 0, expired: 1 }, '该卡已过期', '灰色'],
])('a card with %o shows why it can’t be bound, and isn’t bound', async (item, expected, slotText) => {
  const { tip, title, bind, confirm } = mountDialog(item)
  expect(title).toBe(expected)
  expect(tip.getComponent(mModal).text()).toContain(slotText)
  await confirm()
  expect(bind).not.toHaveBeenCalled()
  expect(tip.emitted('update:modelValue')).toEqual([[false]])
})

test('a refused card can be bound by another try, which then opens the list of cards', async () => {
  // Only the first call is refused. Later calls fall back to the function given to `vi.fn`, which
  // succeeds.
  const bind = vi.fn(async () => {}).mockRejectedValueOnce({ code: '1', message: '请稍后再试' })
  const { tip, confirm } = mountDialog({ hasBind: 0, expired: 0 }, bind)
  await confirm()
  expect(showError).toHaveBeenCalledOnce()
  expect(tip.emitted('update:modelValue')).toBeUndefined()
  expect(replace).not.toHaveBeenCalled()
  await confirm()
  expect(bind).toHaveBeenLastCalledWith({ cardPwd: 'ABCD' })
  expect(tip.emitted('update:modelValue')).toEqual([[false]])
  expect(replace).toHaveBeenCalledWith('MyGiftCardIndex')
})
