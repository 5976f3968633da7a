/*
 * Checks the on-screen number keyboard: which keys it has, and how pressing them edits the text.
 * The keys are found by their labels and pressed by pointerdown, and the emitted events show the
 * result.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import mNumberKeyboard from './mNumberKeyboard.vue'

function mountKeyboard(props: Record<string, unknown>) {
  const keyboard = mount(mNumberKeyboard, { props: { visible: true, ...props } })
  // Prefers the `aria-label`, since a key may show no text of its own.
  const keyLabels = () => keyboard.findAll('.key').map((key) => key.attributes('aria-label') ?? key.text())
  return {
    keyboard,
    keyLabels,
    // Looks up the position at each press, so it also works when the keys are in another order.
    pressKey: (name: string) => keyboard.findAll('.key')[keyLabels().indexOf(name)].trigger('pointerdown'),
  }
}

test.each([
  [{}, '收起键盘 0 删除'],
  [{ title: '身份证号', customKey: 'X' }, 'X 0 删除'],
  [{ type: 'rightColumn', customKey: 'X' }, '0 X 删除 完成'],
  [{ type: 'rightColumn', customKey: ['.', 'X', 'Y'] }, '. 0 X 删除 完成'],
  [{ title: '数量' }, '0 删除 完成'],
])('the keys below the digits suit the props %o', (props, lastKeys) => {
  expect(mountKeyboard(props).keyLabels().join(' ')).toBe(`1 2 3 4 5 6 7 8 9 ${lastKeys}`)
})

test('shuffled keys still have each digit from 1 to 9', () => {
  const digits = mountKeyboard({ randomKeys: true }).keyLabels().slice(0, 9)
  expect(digits.toSorted().join('')).toBe('123456789')
})

test('closes when the text reaches its full length, and ignores further digits', async () => {
  const { keyboard, pressKey } = mountKeyboard({ modelValue: '1234' })
  await pressKey('5')
  await pressKey('删除')
  await pressKey('5')
  expect(keyboard.emitted('close')).toBeUndefined()
  await pressKey('6')
  await pressKey('7')
  // The bound text stays "1234" throughout, so the keyboard has to continue from its own text. The
  // sixth digit makes the text full, and the 7 after it changes nothing.
  expect(keyboard.emitted('update:modelValue')!.flat()).toEqual(['12345', '1234', '12345', '123456'])
  expect(keyboard.emitted('confirm')).toEqual([['12345']])
  expect(keyboard.emitted('update:visible')).toEqual([[false]])
  expect(keyboard.emitted('close')).toHaveLength(1)
})

test('the first digit replaces a full text, unless the shopper has deleted a digit', async () => {
  const textsAfterKeys = async (keys: string[]) => {
    const { keyboard, pressKey } = mountKeyboard({ modelValue: '111111' })
    for (const key of keys) await pressKey(key)
    return keyboard.emitted('update:modelValue')!.flat()
  }
  expect(await textsAfterKeys(['2', '3'])).toEqual(['2', '23'])
  // Deleting shows that the shopper wants to edit the text, so the 3 is added to the remaining
  // five digits instead of replacing them.
  expect(await textsAfterKeys(['删除', '3'])).toEqual(['11111', '111113'])
})
