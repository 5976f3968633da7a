/*
 * Checks the number box with its plus and minus buttons, its text field, its limits and its ways
 * to save. `mountNumberBox` plays a page that binds a number, and may accept, alter or ignore each
 * change. `mountSavingNumberBox` builds on it and adds a `save` callback whose promises the test
 * settles by hand. Time is faked, so long presses and delayed corrections happen only when a test
 * advances the clock.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { feedback } from '@/kit/feedback'
import mNumberBox from './mNumberBox.vue'

// The toast is state shared by all tests, so one left over from an earlier test would spoil the
// next check.
beforeEach(() => {
  vi.useFakeTimers()
  feedback.toast = undefined
})

interface Report {
  value: number
  type: string
}

/** Mounts a number box. Without `toBoundNumber`, the bound number stays the same after a change. */
function mountNumberBox(props: Record<string, unknown>, toBoundNumber?: (value: number) => number) {
  const box = mount(mNumberBox, {
    attachTo: document.body,
    props: {
      ...props,
      ...(toBoundNumber && {
        'onUpdate:modelValue': (value: number) => void box.setProps({ modelValue: toBoundNumber(value) }),
      }),
    },
  })
  const field = box.get('input')
  const [minus, plus] = box.findAll('button')
  return {
    box,
    field,
    shownText: () => field.element.value,
    // `emitted` gives undefined for an event that was never sent, which counts as an empty list
    // here.
    reportedValues: (type: string) => (box.emitted<[Report]>(type) ?? []).map(([report]) => report.value),
    tapMinus: () => minus.trigger('click'),
    tapPlus: () => plus.trigger('click'),
    // Sends the whole sequence of a real press, whereas `tapPlus` sends the click alone.
    holdPlus: async (ms: number) => {
      await plus.trigger('pointerdown')
      await vi.advanceTimersByTimeAsync(ms)
      await plus.trigger('pointerup')
      await plus.trigger('click', { detail: 1 }) // some phones send a click even after a long press
    },
    // Leaves the focus in the field, so the number counts as unfinished until `leaveField` or
    // another action ends the typing.
    async typeText(text: string) {
      field.element.focus()
      await field.setValue(text)
      await nextTick()
    },
    async leaveField() {
      field.element.blur()
      await nextTick()
    },
  }
}

// Sums must not show floating-point noise, as 0.2 + 0.1 would. With a step of 3, minus can't go
// below the lower limit and leaves 2 as it is. A number above its limit can't grow, but minus
// takes it straight from 10 to 5. A limit of NaN counts as none.
test.each([
  { modelValue: 0.2, step: 0.1, sum: '0.3', difference: '0.1' },
  { modelValue: 1.25, step: 0.1, sum: '1.35', difference: '1.15' },
  { modelValue: 2, step: 3, sum: '5', difference: '2' },
  { modelValue: 10, min: 1, max: 5, sum: '10', difference: '5' }, // the stock has shrunk
  { modelValue: 3, min: 1, max: 0, sum: '3', difference: '2' }, // out of stock
  { modelValue: 3, min: 1, max: NaN, sum: '4', difference: '2' }, // the service sent a word as stock
])(
  'plus and minus change $modelValue by one step, but only within the limits',
  async ({ sum, difference, ...props }) => {
    const more = mountNumberBox({ ...props, positiveInteger: false })
    await more.tapPlus()
    expect(more.shownText()).toBe(sum)
    // Uses a new box, as the first one already shows the changed number.
    const less = mountNumberBox({ ...props, positiveInteger: false })
    await less.tapMinus()
    expect(less.shownText()).toBe(difference)
  },
)

test('a slow tap on plus is one step, and holding it counts up to the limit with a single toast', async () => {
  const { holdPlus, shownText, reportedValues } = mountNumberBox({ modelValue: 1, max: 4, maxTip: '最多4件' })
  // Watches assignments to the toast, since reading it at the end would show only the last one.
  // Assignments without a title are dropped from the list below.
  const toasts = vi.spyOn(feedback, 'toast', 'set')
  await holdPlus(350)
  // 350 ms is too short to start the counting, so press and click together make one step.
  expect(reportedValues('plus')).toEqual([2])
  await holdPlus(800)
  expect(reportedValues('plus')).toEqual([2, 3, 4])
  await holdPlus(2000)
  expect(shownText()).toBe('4')
  expect(toasts.mock.calls.flatMap(([toast]) => toast?.title ?? [])).toEqual(['最多4件'])
  // Later tests read the toast itself, so the real setter has to be back.
  toasts.mockRestore()
})

test('returns to the bound number if the page refuses the new one', async () => {
  const { tapPlus, shownText } = mountNumberBox({ modelValue: 3 }, (value) => Math.min(value, 4))
  await tapPlus()
  await tapPlus()
  // The second tap asks for 5, but the page keeps 4. The bound number doesn't change, so no new
  // prop tells the box to go back, and it has to do so by itself after a short wait.
  await vi.advanceTimersByTimeAsync(200)
  expect(shownText()).toBe('4')
})

test('ignores taps while `disabledDeal` is set, and shows the old number after a failed save', async () => {
  const { box, tapPlus, shownText, reportedValues } = mountNumberBox({ modelValue: 1 })
  await tapPlus()
  await box.setProps({ disabledDeal: true })
  for (let tap = 0; tap < 4; tap++) await tapPlus()
  expect(reportedValues('plus')).toEqual([2])
  // The bound number is still 1, but the box keeps showing the 2 that is being saved.
  expect(shownText()).toBe('2')

  box.vm.resetInputVal(1) // pages call this after a failed save
  await vi.advanceTimersByTimeAsync(200)
  expect(shownText()).toBe('1')
  // The reset corrects only what is shown and must not be reported as a change, or the page might
  // save it again.
  expect(reportedValues('change')).toEqual([2])
})

test('the response to the first of two quick taps doesn’t undo the second tap', async () => {
  const { box, tapPlus, shownText } = mountNumberBox({ modelValue: 1 })
  await tapPlus()
  await tapPlus()
  await box.setProps({ modelValue: 2 })
  // The 2 answers the first tap, while the box already shows 3 from the second.
  expect(shownText()).toBe('3')
  await box.setProps({ modelValue: 3 })
  await vi.advanceTimersByTimeAsync(200)
  expect(shownText()).toBe('3')
})

test('a typed number is brought into the limits when the field is left', async () => {
  const { typeText, leaveField, shownText, reportedValues } = mountNumberBox(
    { modelValue: 3, min: 1, max: 10 },
    (value) => value,
  )
  await typeText('25')
  expect(shownText()).toBe('25')
  // While the shopper types, the event still carries the old number, as 25 is beyond the limit of
  // 10.
  expect(reportedValues('change')).toEqual([3])
  await leaveField()
  expect(shownText()).toBe('10')
  expect(reportedValues('blur')).toEqual([10])
  await typeText('')
  await leaveField()
  // An empty field becomes the lower limit.
  expect(shownText()).toBe('1')
  await typeText('2.5')
  // The fraction is refused at once, without leaving the field, which keeps its former 1.
  expect(shownText()).toBe('1')
})

const tips = { maxTip: '最多10件', minTip: '至少1件' }
// Without a tip of its own, the box names the corrected number. "07" is just another way to write
// 7, which is within the limits, so there is no toast.
test.each([
  { typed: '25', says: '最多10件', ...tips },
  { typed: '0', says: '至少1件', ...tips },
  { typed: '', says: '至少1件', ...tips },
  { typed: '25', says: '数量已改为10' },
  { typed: '07', says: undefined, ...tips },
])('shows the toast "$says" after "$typed" was typed', async ({ typed, says, ...tips }) => {
  const { typeText, leaveField } = mountNumberBox({ modelValue: 3, min: 1, max: 10, ...tips }, (value) => value)
  await typeText(typed)
  await leaveField()
  expect(feedback.toast?.title).toBe(says)
})

test('a tap on plus right after typing saves only the resulting number', async () => {
  const { typeText, tapPlus, reportedValues } = mountNumberBox({ modelValue: 1 })
  await typeText('7')
  await tapPlus()
  expect(reportedValues('plus')).toEqual([8])
  // The tap counts on from the typed 7, not from the bound 1, and a separate report of 7 would
  // cause a needless save.
  expect(reportedValues('blur')).toEqual([])
})

test('a number that is typed while another one is being saved is discarded', async () => {
  const { typeText, leaveField, shownText, reportedValues } = mountNumberBox({ modelValue: 1, disabledDeal: true })
  await typeText('7')
  await leaveField()
  expect(shownText()).toBe('1')
  expect(reportedValues('blur')).toEqual([])
})

/** Mounts a number box with a `save` callback. The test settles each call by `settleLatestSave`. */
function mountSavingNumberBox(modelValue: number) {
  // Holds every call of `save` in order, with the functions that settle its promise.
  const requests: { value: number; resolve: () => void; reject: (reason: object) => void }[] = []
  const save = (value: number) => new Promise<void>((resolve, reject) => requests.push({ value, resolve, reject }))
  const line = mountNumberBox({ modelValue, min: 1, max: 50, save })
  // Settles the newest request, then waits until the box has reacted. If no new request has come
  // since the last call, settling again has no effect.
  const settleLatestSave = async (kind: 'resolve' | 'reject') => {
    requests.at(-1)![kind]({ message: '库存不足' })
    await vi.advanceTimersByTimeAsync(200)
  }
  return { ...line, settleLatestSave, savedValues: () => requests.map(({ value }) => value) }
}

test('quick taps are shown at once, and only the first and the last number are saved', async () => {
  const line = mountSavingNumberBox(1)
  for (let tap = 0; tap < 4; tap++) await line.tapPlus()
  expect(line.shownText()).toBe('5')
  // The first tap saves 2 at once. The numbers 3 to 5 wait for the answer, and only the newest of
  // them is sent then.
  expect(line.savedValues()).toEqual([2])
  await line.settleLatestSave('resolve')
  await line.settleLatestSave('resolve')
  expect(line.savedValues()).toEqual([2, 5])
  expect(line.shownText()).toBe('5')
})

test('after a refusal, the last saved number is shown, unless a newer one waits to be saved', async () => {
  const line = mountSavingNumberBox(3)
  await line.tapPlus()
  await line.settleLatestSave('resolve')
  await line.tapPlus()
  await line.settleLatestSave('reject')
  expect(line.shownText()).toBe('4')
  // The page has received 5 by now, so it must be told to go back to 4 as well.
  expect(line.box.emitted('update:modelValue')!.at(-1)).toEqual([4])

  await line.tapPlus()
  await line.tapMinus()
  await line.tapMinus()
  await line.settleLatestSave('reject')
  expect(line.shownText()).toBe('3')
  // The second 5 is being saved while the two taps on minus lead to 4 and then 3. Its refusal
  // doesn't bring back 4, since 3 is waiting and is sent next. The 4 in between is never sent.
  expect(line.savedValues()).toEqual([4, 5, 5, 3])
})

test('half a typed number is never saved', async () => {
  const line = mountSavingNumberBox(3)
  await line.typeText('2')
  await vi.advanceTimersByTimeAsync(500)
  await line.typeText('25')
  await vi.advanceTimersByTimeAsync(500)
  // Even a pause of 500 ms doesn't end the typing, as the 2 might be the start of 25.
  expect(line.savedValues()).toEqual([])
  await line.leaveField()
  expect(line.savedValues()).toEqual([25])
  await line.settleLatestSave('resolve')

  await line.typeText('')
  await line.leaveField()
  // With `save`, an emptied field returns to the last saved number and not to the lower limit, and
  // nothing is sent.
  expect(line.shownText()).toBe('25')
  await line.typeText('7')
  await vi.advanceTimersByTimeAsync(1000)
  await line.leaveField()
  expect(line.savedValues()).toEqual([25, 7])
})

test('a typed number is saved even if the page closes before the shopper leaves the field', async () => {
  const line = mountSavingNumberBox(3)
  await line.typeText('8')
  line.box.unmount()
  // The clock isn't advanced here, so the save has to start during the unmount itself.
  expect(line.savedValues()).toEqual([8])
})

test('a typed number is brought into the limits when a scroll takes its row away', async () => {
  const onBlur = vi.fn()
  const { box, typeText } = mountNumberBox({ modelValue: 30, max: 30, onBlur })
  await typeText('9')
  await typeText('99')
  box.unmount()
  // The limited number equals the bound 30, but the page is told nevertheless.
  expect(onBlur).toHaveBeenCalledWith(expect.objectContaining({ value: 30 }))
})

test('the field is empty if the service sends a word as number, also after a refused step', async () => {
  // `Number` turns the word into NaN, which is shown as an empty field. Plus starts from the lower
  // limit of 1, and a refusal leads back to the empty field, as there is no earlier number.
  const line = mountSavingNumberBox(Number('若干'))
  expect(line.shownText()).toBe('')
  await line.tapPlus()
  expect(line.shownText()).toBe('1')
  await line.settleLatestSave('reject')
  expect(line.shownText()).toBe('')
  expect(line.savedValues()).toEqual([1])
})

test('accepts full-width digits', async () => {
  const { typeText, leaveField, reportedValues } = mountNumberBox({ modelValue: 1 })
  await typeText('１２')
  await leaveField()
  expect(reportedValues('blur')).toEqual([12])
})
