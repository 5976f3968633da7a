/*
 * Enters codes by the component's own keys and through its text field, and checks how often
 * `update:modelValue` reports a complete code.
 */
import { DOMWrapper, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import mCodeInput from './mCodeInput.vue'

/**
 * "<" presses the delete key, and a character that no key shows, such as "_", presses the one that
 * closes the keyboard. The keys are looked up once per call, so the keyboard has to be open by
 * then.
 */
async function typeKeys(keys: string) {
  const buttons = new DOMWrapper(document.body).findAll('.key')
  for (const key of keys) {
    const name = key === '<' ? '删除' : '收起键盘'
    await buttons.find((b) => b.text() === key || b.attributes('aria-label') === name)!.trigger('pointerdown')
  }
}

test('emits only complete codes, also the same one again after a correction', async () => {
  const code = mount(mCodeInput, { props: { type: 'password', focus: true }, attachTo: document.body })
  await nextTick()
  await typeKeys('12345_')
  expect(code.emitted()).toMatchObject({ close: [[]] })
  expect(code.emitted('update:modelValue')).toBeUndefined()

  // The five digits survived the closing, so a single "6" completes the code.
  await code.get('.code-input').trigger('click')
  await typeKeys('6')
  await code.get('.code-input').trigger('click')
  await typeKeys('<6')
  expect(code.emitted('update:modelValue')).toEqual([['123456'], ['123456']])
  // One close came from the key, the other two from completed codes.
  expect(code.emitted('close')).toHaveLength(3)
  code.unmount()
})

test('finds the code in a pasted message, and emits it again after a correction', async () => {
  const code = mount(mCodeInput)
  const field = code.get('input')
  // The message has a second number, the 5 of the minutes, which must not end up in the code.
  await field.setValue('【Lumeno】验证码123456，5分钟内有效')
  expect(field.element.value).toBe('123456')
  await field.setValue('12345')
  await field.setValue('123456')
  expect(code.emitted('update:modelValue')).toEqual([['123456'], ['123456']])
})

test('the code from a pasted message replaces the old one, and is emitted again if it is pasted twice', async () => {
  const code = mount(mCodeInput, { props: { modelValue: '111111' } })
  const field = code.get('input')
  // Pasting appends to the field, so the old code and "0002" stand before the new one, whose first
  // digit is full-width.
  const paste = () => field.setValue(`${field.element.value}您尾号0002的手机正在登录，验证码：４16432`)
  await paste()
  await paste()
  expect(code.emitted('update:modelValue')).toEqual([['416432'], ['416432']])
})

test('begins anew with the digit that follows a full code', async () => {
  const code = mount(mCodeInput, { props: { modelValue: '111111' } })
  const field = code.get('input')
  // The first digit makes seven, "1111111", of which just the new "1" may remain. The code is then
  // complete again with the "6".
  for (const digit of '123456') await field.setValue(field.element.value + digit)
  expect(code.emitted('update:modelValue')).toEqual([['123456']])
})
