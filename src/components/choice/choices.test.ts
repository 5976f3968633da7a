/*
 * Checks radio buttons and checkboxes, alone and in groups, and the calculation that folds long
 * groups. Most tests mount a template through `mountChoices`, tap marks or texts, and compare the
 * bound value, the reported changes and the `aria-checked` states. The fold test needs no DOM, as
 * it passes plain boxes with made-up positions.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { nextTick, ref, type Component } from 'vue'
import { feedback } from '@/kit/feedback'
import { calculateFold } from './fold-rows'
import mCheckbox from './mCheckbox.vue'
import mCheckboxGroup from './mCheckboxGroup.vue'
import mCheckboxOld from './mCheckboxOld.vue'
import mRadio from './mRadio.vue'
import mRadioButton from './mRadioButton.vue'
import mRadioGroup from './mRadioGroup.vue'

/**
 * Mounts a template that can use `chosen` as its model and `recordChange` as its change handler.
 * Waits one tick, so that choices which register with their group are drawn in their final state.
 */
async function mountChoices(template: string, value?: unknown) {
  const chosen = ref(value)
  const changes: unknown[] = []
  const page = mount({
    components: { mCheckbox, mCheckboxGroup, mRadio, mRadioButton, mRadioGroup } as Record<string, Component>,
    setup: () => ({ chosen, recordChange: (change: unknown) => changes.push(change) }),
    template,
  })
  await nextTick()
  // Searches anew on each call, so marks that were drawn again are found too.
  const choiceMarks = () => page.findAll('[aria-checked]')
  return {
    page,
    chosen,
    changes,
    tapMark: (index: number) => choiceMarks()[index].trigger('click'),
    checkedStates: () => choiceMarks().map((mark) => mark.attributes('aria-checked') === 'true'),
  }
}

test('a tap on the chosen radio clears the choice, unless `empty-value` is false', async () => {
  const radios = '<mRadio :label="1" /><mRadio :label="2" disabled />'
  const clearableGroup = await mountChoices(
    `<mRadioGroup v-model="chosen" @change="recordChange">${radios}</mRadioGroup>`,
    '1',
  )
  // The bound '1' is a string and the label a number, yet they match.
  expect(clearableGroup.checkedStates()).toEqual([true, false])
  await clearableGroup.tapMark(1)
  await clearableGroup.tapMark(0)
  await clearableGroup.tapMark(0)
  // The tap on the disabled radio reports nothing. The next one clears the choice to an empty
  // string, and the last one chooses the label again, now as the number 1.
  expect(clearableGroup.changes).toEqual(['', 1])

  const requiredGroup = await mountChoices(
    `<mRadioGroup v-model="chosen" :empty-value="false">${radios}</mRadioGroup>`,
    1,
  )
  await requiredGroup.tapMark(0)
  expect(requiredGroup.chosen.value).toBe(1)
})

test('checkboxes without a label use their index as value', async () => {
  const { chosen, tapMark, checkedStates } = await mountChoices(
    '<mCheckboxGroup @change="chosen = $event"><mCheckbox /><mCheckbox /><mCheckbox /></mCheckboxGroup>',
  )
  // Nothing is bound here, and the group starts with its first box checked. Its value is 0, which
  // must not be mistaken for a missing one.
  expect(checkedStates()).toEqual([true, false, false])
  await tapMark(2)
  expect(chosen.value).toEqual([0, 2])
})

test('a full checkbox group refuses one more', async () => {
  setActivePinia(createPinia())
  const { page, chosen, tapMark, changes } = await mountChoices(
    `<mCheckboxGroup v-model="chosen" :limit="2" limit-toast="最多{num}种">
      <mCheckbox v-for="label in ['a', 'b', 'c']" :key="label" :label @change="recordChange">{{ label }}</mCheckbox>
    </mCheckboxGroup>`,
    ['a', 'b'],
  )
  await tapMark(2)
  expect(chosen.value).toEqual(['a', 'b'])
  expect(changes).toEqual([])
  // The limit takes the place of `{num}` in the toast.
  expect(feedback.toast?.title).toBe('最多2种')
  // The first text belongs to "a". Unchecking has to work in a full group, or the shopper could
  // never change the choice.
  await page.get('.choice__content').trigger('click')
  expect(chosen.value).toEqual(['b'])
  expect(changes).toEqual([{ value: false, label: 'a' }])
})

test('`content-disabled` of a checkbox overrides that of its group', async () => {
  const { page, chosen } = await mountChoices(
    `<mCheckboxGroup v-model="chosen" content-disabled>
      <mCheckbox label="a">a</mCheckbox><mCheckbox label="b" :content-disabled="false">b</mCheckbox>
    </mCheckboxGroup>`,
    [],
  )
  // The taps come one after the other, as each has to see the result of the one before.
  for (const text of page.findAll('.choice__content')) await text.trigger('click')
  expect(chosen.value).toEqual(['b'])
})

test.each([
  ['<mCheckbox><p>顺丰 <b>次日达</b></p></mCheckbox>', true],
  ['<mCheckbox has-buttons>同意<button>《用户协议》</button></mCheckbox>', false],
  ['<mCheckbox content-disabled>大米</mCheckbox>', false],
])('mark and text are one button, unless the text has buttons or ignores taps: %s', async (template, isOne) => {
  const { page } = await mountChoices(template)
  // The first button holds the mark. If its text equals that of the whole page, the choice's text
  // lies inside the same button.
  expect(page.get('button').text() === page.text()).toBe(isOne)
})

test('a checkbox without v-model emits the change, but stays unchecked', async () => {
  const { changes, tapMark, checkedStates } = await mountChoices('<mCheckbox @change="recordChange" />')
  await tapMark(0)
  await tapMark(0)
  expect(checkedStates()).toEqual([false])
  // Nobody passes the new value back, so the second tap starts from unchecked again and reports
  // true once more. Outside a group there is no index to stand in for the label, which stays null.
  expect(changes).toEqual([
    { value: true, label: null },
    { value: true, label: null },
  ])
})

test('mCheckboxOld allows no more checked boxes than `max`, but unchecking', async () => {
  const box = mount(mCheckboxOld, { props: { name: 7, list: [{ checked: true }, { checked: false }], max: 1 } })
  await box.get('button').trigger('click')
  // One box of the list is checked already, which reaches `max`, so this unchecked one can't be
  // added.
  expect(box.emitted('change')).toBeUndefined()
  await box.setProps({ checked: true })
  await box.get('button').trigger('click')
  expect(box.emitted('change')).toEqual([[{ value: false, name: 7 }]])
})

test('long groups fold to their first rows, with room for the arrow', () => {
  // Boxes start 110 px apart, so those of 100 px have gaps of 10 px, and a third box of 90 px ends
  // at 310.
  const boxesOfRow = (top: number, ...widths: number[]) =>
    widths.map((offsetWidth, index) => ({ offsetTop: top, offsetLeft: index * 110, offsetWidth, offsetHeight: 30 }))
  const full = [...boxesOfRow(0, 100, 100, 90), ...boxesOfRow(40, 100, 100, 90), ...boxesOfRow(80, 50)]
  const short = [...boxesOfRow(0, 100, 100, 90), ...boxesOfRow(40, 100, 100), ...boxesOfRow(80, 50)]
  const arrow = { width: 28, gap: 10 }
  // Six boxes fill just two rows, so there is no third row to fold.
  expect(calculateFold(full.slice(0, 6), 2, 320, arrow)).toBeUndefined()
  // The second row ends at 310, and 310 + 10 + 28 = 348 exceeds the width of 320. The sixth box
  // therefore gives its place at 220 to the arrow. The height is 40 + 30 = 70.
  expect(calculateFold(full, 2, 320, arrow)).toEqual({ count: 5, left: 220, top: 40, height: 70 })
  expect(calculateFold(full, 2, 320)).toEqual({ count: 6, left: 310, top: 40, height: 70 })
  // Here the second row ends at 210, and 210 + 10 + 28 = 248 fits. All five boxes stay, and the
  // arrow follows at 220.
  expect(calculateFold(short, 2, 320, arrow)).toEqual({ count: 5, left: 220, top: 40, height: 70 })
})
