/*
 * Mounts the pickers and the calendar and uses them as a person would, by tapping buttons and
 * turning wheels, then compares the emitted events and the text on the page. `tapButton` and
 * `turnWheel` do the waiting, so that a test can read the result right after them. The address
 * tests get their regions from `tree` through a mock of `queryAreaList`, which is set up again
 * before each test and which some tests replace to delay, change or fail a response.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { queryAreaList } from '@/api/region'
import mAddressPicker from './mAddressPicker.vue'
import mCalendar from './mCalendar.vue'
import mDatePicker from './mDatePicker.vue'
import mPicker from './mPicker.vue'

// Vitest moves this call above the imports, so the address picker gets the mock too.
vi.mock('@/api/region', () => ({ queryAreaList: vi.fn() }))

const tapButton = async (wrapper: ReturnType<typeof mount>, text: string) => {
  // The whole text has to match, so '10' finds no other number. If several buttons have the same
  // text, the last one is tapped.
  const button = wrapper.findAll('button').filter((found) => found.text() === text)
  await button.at(-1)!.trigger('click')
  await flushPromises()
}
/** Turns a wheel as a finger does, and waits until it has come to rest. */
async function turnWheel(wrapper: ReturnType<typeof mount>, column: number, row: number) {
  // Row 2, for example, is at a `scrollTop` of 88. The 200 ms pass on the fake clock, so a test
  // has to call `vi.useFakeTimers` before it turns a wheel.
  const wheel = wrapper.findAll('[role=listbox]')[column]
  wheel.element.scrollTop = row * 44
  await wheel.trigger('scroll')
  await vi.advanceTimersByTimeAsync(200)
}

const kinds = ['商品', '物流', '售后'].map((label, index) => ({ label, value: index + 1 }))

test('an untouched picker gives its first entry, a turned one the entry in the middle', async () => {
  vi.useFakeTimers()
  const picker = mount(mPicker<typeof kinds>, { props: { options: kinds, placeholder: '请选择' } })
  expect(picker.find('.picker__input').text()).toBe('请选择')
  await tapButton(picker, '请选择')
  await tapButton(picker, '确定')
  // The field now shows the chosen label, so this tap opens the picker again.
  await tapButton(picker, '商品')
  await turnWheel(picker, 0, 2)
  await tapButton(picker, '确定')
  expect(picker.emitted('confirm')).toEqual([
    ['商品', 1],
    ['售后', 3],
  ])
  expect(picker.find('.picker__input').text()).toBe('售后')
  vi.useRealTimers()
})

test('changing the year of 29 February chooses the 28th', async () => {
  vi.useFakeTimers()
  const picker = mount(mDatePicker, { props: { modelValue: '2024-02-29', visible: true } })
  await vi.advanceTimersByTimeAsync(0)
  // Row 11 is 2025, as the wheel starts with 2014 here. The day wheel isn't touched, so the 29th
  // has to be corrected by the change of year.
  await turnWheel(picker, 0, 11)
  await tapButton(picker, '确定')
  expect(picker.emitted('confirm')).toEqual([['2025年02月28日', '2025-02-28']])
  expect(picker.emitted('update:modelValue')).toEqual([['2025-02-28']])
  vi.useRealTimers()
})

test('a `maxDate` without a time allows every time of that day', async () => {
  // Read as midnight, this `maxDate` would be earlier than the chosen 18:00 and would cut it off.
  const times = { modelValue: '2024-05-01 18:00:00', maxDate: '2024-05-01' }
  const picker = mount(mDatePicker, { props: { ...times, type: 'datetime', visible: true } })
  await tapButton(picker, '确定')
  expect(picker.emitted('confirm')).toEqual([['2024年05月01日 18时00分', '2024-05-01 18:00']])
})

test('a range is confirmed only when it has both ends, the earlier one first', async () => {
  const calendar = mount(mCalendar, {
    props: { type: 'range', poppable: true, visible: true, minDate: '2025-03-01', maxDate: '2025-03-31' },
  })
  await tapButton(calendar, '20')
  // With one end chosen, confirming emits nothing but keeps the 20th, which the next tap completes
  // to a range.
  await tapButton(calendar, '确定')
  expect(calendar.emitted('choose')).toBeUndefined()
  await tapButton(calendar, '10')
  await tapButton(calendar, '确定')
  expect(calendar.emitted('choose')).toEqual([['2025-03-10至2025-03-20', ['2025-03-10', '2025-03-20']]])
})

test('a calendar in the page keeps its month when its bounds change', async () => {
  const calendar = mount(mCalendar, { props: { minDate: '2025-01-01', maxDate: '2025-06-30' } })
  const shownMonth = () => calendar.find('.calendar-item__month__title').text()
  // The page opens at the last month, June, so one step back is May.
  await calendar.get('[aria-label=上个月]').trigger('click')
  expect(shownMonth()).toBe('2025年05月')
  // May moves from index 4 in January to June to index 1 in April to June, so keeping the index
  // would show another month.
  await calendar.setProps({ minDate: '2025-04-01' })
  expect(shownMonth()).toBe('2025年05月')
  // May is now outside the bounds, and the nearest month left is March.
  await calendar.setProps({ minDate: '2025-02-01', maxDate: '2025-03-31' })
  expect(shownMonth()).toBe('2025年03月')
})

/**
 * Maps a region's code to the names below it, with 100000 for the whole country. Below that, names
 * serve as codes too. A region without an entry, such as 南山区, has nothing below it.
 */
const tree: Record<string, string[]> = {
  100000: ['广东省', '浙江省'],
  广东省: ['深圳市'],
  浙江省: ['杭州市'],
  深圳市: ['南山区'],
}
const respondWithRegions = async (code: string | number) => ({
  code: '0',
  data: (tree[code] ?? []).map((name) => ({ code: name, name, abbreviation: 'A', level: 1 })),
})

// The reset also clears the recorded calls and any implementation meant for one call, so checks of
// `queryAreaList` see the current test alone.
beforeEach(() => void vi.mocked(queryAreaList).mockReset().mockImplementation(respondWithRegions))

const openAddressPicker = async (props = {}) => {
  const picker = mount(mAddressPicker, { props: { modelValue: true, ...props } })
  // Waits for the provinces, which have to be on the page before a test can tap one.
  await flushPromises()
  return picker
}
const tabTextsOf = (picker: ReturnType<typeof mount>) => picker.findAll('[role=tab]').map((tab) => tab.text())
/**
 * Each `update` carries the whole list of chosen regions, so the last event is enough.
 */
const lastChosenNames = (picker: ReturnType<typeof mount>) =>
  (picker.emitted('update')!.at(-1) as [{ name: string }[]])[0].map(({ name }) => name)

test('regions are chosen level by level until there is none below', async () => {
  const picker = await openAddressPicker()
  await tapButton(picker, '广东省')
  await tapButton(picker, '深圳市')
  // The last tab stands for the level that is still to be chosen.
  expect(tabTextsOf(picker)).toEqual(['广东省', '深圳市', '请选择'])
  expect(picker.emitted('finish')).toBeUndefined()
  await tapButton(picker, '南山区')
  expect(picker.emitted('finish')).toHaveLength(1)
  expect(lastChosenNames(picker)).toEqual(['广东省', '深圳市', '南山区'])
  expect(picker.emitted('update:modelValue')).toEqual([[false]])
})

test('choosing another province removes the chosen city, and ignores a late response for the old province', async () => {
  const picker = await openAddressPicker()
  let respondLate = () => {}
  // Set only after the provinces have loaded, so that the one delayed response is the one for 广东省.
  // The request for 浙江省 is answered at once, and `respondLate` then delivers the older response
  // last.
  vi.mocked(queryAreaList).mockImplementationOnce(
    (code) => new Promise((resolve) => (respondLate = () => resolve(respondWithRegions(code)))),
  )
  await tapButton(picker, '广东省')
  await tapButton(picker, '浙江省')
  respondLate()
  await flushPromises()
  expect(tabTextsOf(picker)).toEqual(['浙江省', '请选择'])
  expect(picker.text()).toContain('杭州市')
  expect(picker.text()).not.toContain('深圳市')
})

test('the two-level picker ends with the city', async () => {
  const picker = await openAddressPicker({ type: 1 })
  await tapButton(picker, '广东省')
  await tapButton(picker, '深圳市')
  expect(picker.emitted('update:modelValue')).toEqual([[false]])
  // The picker has to stop by its type, since `tree` does have a district below this city.
  expect(queryAreaList).not.toHaveBeenCalledWith('深圳市')
})

test('a place without districts opens at its city, and a region without a letter can be chosen', async () => {
  tree.浙江省.push('舟山市')
  // Copies the second city, 舟山市, without its `abbreviation`, which the other regions have.
  const { abbreviation: _, ...nameless } = (await respondWithRegions('浙江省')).data[1]
  vi.mocked(queryAreaList).mockImplementation(async (code) => {
    const response = await respondWithRegions(code)
    return code === '浙江省' ? { ...response, data: [response.data[0], nameless] } : response
  })
  const toArea = (name: string) => ({ code: name, name })
  // The city stands in the place of the district as well, and the picker shows it as one tab, not
  // two.
  const picker = await openAddressPicker({ selected: ['浙江省', '杭州市', '杭州市'].map(toArea) })
  expect(tabTextsOf(picker)).toEqual(['浙江省', '杭州市'])
  await tapButton(picker, '舟山市')
  expect(lastChosenNames(picker)).toEqual(['浙江省', '舟山市'])
  expect(picker.emitted('finish')).toHaveLength(1)
})

test.each([
  ['provinces', [], '广东省'],
  ['cities', ['广东省'], '深圳市'],
  ['districts', ['广东省', '深圳市'], '南山区'],
])('%s that failed to load can be loaded again', async (_, chosen, missing) => {
  // The request for the level below the last chosen region fails. With nothing chosen, that is the
  // one for the provinces.
  const failingCode = chosen.at(-1) ?? 100000
  vi.mocked(queryAreaList).mockImplementation((code) =>
    code === failingCode ? Promise.reject({}) : respondWithRegions(code),
  )
  const picker = await openAddressPicker()
  for (const area of chosen) await tapButton(picker, area)
  expect(picker.text()).not.toContain(missing)
  // Has to come before the retry, which would otherwise fail again.
  vi.mocked(queryAreaList).mockImplementation(respondWithRegions)
  await tapButton(picker, '加载失败，点击重试')
  // The regions chosen before the failure are kept, so only the missing level is loaded again.
  expect(tabTextsOf(picker)).toEqual([...chosen, '请选择'])
  expect(picker.text()).toContain(missing)
})
