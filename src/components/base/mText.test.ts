/*
 * Checks the text that mText shows after its filters have run, and the font size it takes from
 * itself or its group.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import mText from './mText.vue'
import mTextGroup from './mTextGroup.vue'

// In the chained case, the time becomes 2024, which `tel` leaves unmasked. An unknown status and a
// null give an empty text.
test.each([
  [{ filter: 'tel', filterText: '13812345678' }, '138****5678'],
  [{ filter: "distance('km')", filterText: 1.5 }, '1.5km'],
  [{ filter: "parseTime('YYYY.MM.DD HH:mm')", filterText: '2024-05-01 08:30:00' }, '2024.05.01 08:30'],
  [{ filter: "parseTime('YYYY') | tel", filterText: '2024-05-01 08:30:00', leftText: '始于' }, '始于2024'],
  [{ filter: 'status', filterText: 2, statusMap: { 1: '待付款', 2: '已完成' } }, '已完成'],
  [{ filter: 'status', filterText: 3, statusMap: { 1: '待付款' } }, ''],
  [{ filter: 'name', filterText: null }, ''],
])('%o shows %s', (props, text) => {
  expect(mount(mText, { props }).text()).toBe(text)
})

test('a text takes the size of its group, and nothing is drawn too small to read', () => {
  const sizes = mount({
    components: { mText, mTextGroup },
    template:
      '<mTextGroup size="30"><mText /><mText size="20" /><mText size="21" /></mTextGroup><mTextGroup><mText /></mTextGroup>',
  })
    .findAllComponents(mText)
    .map((text) => /font-size: calc\((\d+)/.exec(text.attributes('style') ?? '')?.[1])
  // The first text takes the group's 30, while 20 is kept and 21 is raised to 24. Without any
  // size, the pattern finds no font size.
  expect(sizes).toEqual(['30', '20', '24', undefined])
})
