/*
 * Mounts `mInput` the way a page with a two-way binding would use it and types into its native
 * field. After an input event, the tests compare what the field shows with the `modelValue` that
 * the component reported. The two can drift apart, since both the cleaning of the text and the
 * page may change what was typed.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import mInput from './mInput.vue'

/**
 * Plays the page: each reported text passes through `toBoundText` and comes back as the
 * `modelValue` prop. The handler uses `input`, which exists only once `mount` has returned, so it
 * must not run while mounting.
 */
function mountInput(props: Record<string, unknown>, toBoundText = (text: string) => text) {
  const input = mount(mInput, {
    props: {
      ...props,
      'onUpdate:modelValue': (text: string | number) => input.setProps({ modelValue: toBoundText(String(text)) }),
    },
  })
  const field = input.get('input')
  const typeText = async (text: string) => {
    await field.setValue(text)
    // The field may be corrected a tick after the event, so its text is read late.
    await nextTick()
    return field.element.value
  }
  return { input, typeText }
}

test('removes invalid characters from the field even if the bound text stays the same', async () => {
  const { input, typeText } = mountInput({ type: 'digit', modelValue: '12.3' })
  // The extra point is dropped, so the bound text is `12.3` before and after. Vue sees no change
  // to render, and the field has to be corrected directly.
  expect(await typeText('12.3.')).toBe('12.3')
  expect(await typeText('12.3x4')).toBe('12.34')
  expect(input.props('modelValue')).toBe('12.34')
})

test('shows what the page made of the text', async () => {
  const { typeText } = mountInput({ modelValue: '100' }, (text) => String(Math.min(Number(text), 100)))
  expect(await typeText('1000')).toBe('100')
})

test('cuts a text at `maxlength` without splitting an emoji', async () => {
  const { typeText } = mountInput({ maxlength: 3 })
  // The emoji takes two UTF-16 units, so a cut at 3 leaves `ab` and half an emoji, which must go
  // as well.
  expect(await typeText('ab😀')).toBe('ab')
})

test('a text may exceed `maxlength` while an input method is composing it', async () => {
  const { input, typeText } = mountInput({ maxlength: 4, modelValue: '' })
  const field = input.get('input')
  // Six characters stay in a field with a maximum of four until `compositionend` delivers the two
  // final ones.
  field.element.value = "ni'hao"
  await field.trigger('input', { isComposing: true })
  expect(field.element.value).toBe("ni'hao")
  field.element.value = '你好'
  await field.trigger('compositionend')
  expect(input.props('modelValue')).toBe('你好')
  expect(await typeText('你好')).toBe('你好')
})

test('removes invisible blanks from a pasted code', async () => {
  const { input, typeText } = mountInput({ type: 'code' })
  expect(await typeText('TEA2026 \t')).toBe('TEA2026')
  expect(input.props('modelValue')).toBe('TEA2026')
})

test.each([
  ['digit', '１２．50', '12.50'],
  ['digit', '1。5', '1.5'],
  ['digit', '12。', '12.'],
  ['number', '1001-2345 6789', '100123456789'],
  ['code', '９１３１０１１５ＭＡ１Ｋ３ＸＹＺ８９', '91310115MA1K3XYZ89'],
  ['email', 'li＠lumeno。cn', 'li@lumeno.cn'],
  ['text', '上海（中国）。', '上海（中国）。'],
])('a field of type %s turns %s into %s', async (kind, written, text) => {
  const { typeText } = mountInput({ type: kind })
  expect(await typeText(written)).toBe(text)
})

test('takes the code out of a message with other numbers', async () => {
  const { typeText } = mountInput({ type: 'number', maxlength: 6 })
  // Keeping all digits and cutting them at six would give `000241`, so the code has to be found as
  // a run of its own.
  expect(await typeText('您尾号0002的手机正在登录，验证码：416432')).toBe('416432')
})

const withAddress = '世纪大道1500号 张三 13800138000'
test.each(['+86 138-0013-8000', '0086 138 0013 8000', '(138) 0013-8000', '１３８００１３８０００', withAddress])(
  'finds the mobile number in %s',
  async (text) => {
    const { input, typeText } = mountInput({ type: 'mobile' })
    expect(await typeText(text)).toBe('13800138000')
    expect(input.props('modelValue')).toBe('13800138000')
    // `maxlength` would cut off the end of a number that the phone fills in.
    expect(input.get('input').attributes('maxlength')).toBeUndefined()
  },
)
