/*
 * Checks how mIcon turns a name into a glyph, a button or a picture, and how a CSS gradient is
 * converted for use on a glyph. The tests mount the icon and look at the resulting element, its
 * attributes and its path data.
 */
import { mount, type VueWrapper } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { fetchGlyphs } from '../icons'
import { toSvgGradient } from '../icons/gradient'
import mIcon from './mIcon.vue'

test('a glyph that is not in the first script appears once it has come', async () => {
  const icon = mount(mIcon, { props: { name: 'icon-rider' } })
  // This holds only as long as nothing earlier in the file has fetched the further glyphs.
  expect(icon.find('svg').exists()).toBe(false)
  await fetchGlyphs()
  // The glyphs are there by now, but Vue draws the icon again only in its next tick.
  await icon.vm.$nextTick()
  expect(icon.find('svg').exists()).toBe(true)
})

test('an icon is a labelled button only if it has a click handler', async () => {
  const onClick = vi.fn()
  const icon = mount(mIcon, { props: { name: 'scan', onClick } })
  expect(icon.element.tagName).toBe('BUTTON')
  expect(icon.attributes('aria-label')).toBe('扫一扫')
  await icon.trigger('click')
  await icon.setProps({ disabled: true })
  await icon.trigger('click')
  expect(onClick).toHaveBeenCalledOnce()

  expect(mount(mIcon, { props: { name: 'scan' } }).element.tagName).toBe('svg')
})

test('an icon draws its new glyph when its name changes', async () => {
  const pathOf = (icon: VueWrapper) => icon.find('path').attributes('d')
  const icon = mount(mIcon, { props: { name: 'plus' } })
  // With a click handler the root is a button instead of the bare svg, so both forms have to
  // follow the new name.
  const button = mount(mIcon, { props: { name: 'plus', onClick: () => {} } })
  await icon.setProps({ name: 'close' })
  await button.setProps({ name: 'close' })
  const expected = pathOf(mount(mIcon, { props: { name: 'close' } }))
  expect([pathOf(icon), pathOf(button)]).toEqual([expected, expected])
  // Makes sure that the two glyphs differ, as the comparison above would otherwise prove nothing.
  expect(pathOf(mount(mIcon, { props: { name: 'plus' } }))).not.toBe(expected)
})

test('screen readers skip an icon unless it has an aria-label', () => {
  const isHiddenFromScreenReaders = (attrs = {}) =>
    mount(mIcon, { props: { name: 'check' }, attrs }).attributes('aria-hidden') === 'true'
  expect(isHiddenFromScreenReaders()).toBe(true)
  expect(isHiddenFromScreenReaders({ 'aria-label': '已关注' })).toBe(false)
})

test('an icon that is a picture ignores its click handler', async () => {
  const onClick = vi.fn()
  await mount(mIcon, { props: { name: 'https://shop.example/a.png', onClick } }).trigger('click')
  expect(onClick).not.toHaveBeenCalled()
})

test('a CSS gradient runs the same way over a glyph', () => {
  // In CSS, 270deg points to the left, so the line runs from x = 24 to x = 0 at a constant height.
  // The commas inside `rgba()` must not split the first stop.
  const { line, stops } = toSvgGradient('linear-gradient(270deg, rgba(255, 119, 77, 0.5) 0%, red 80%)')
  expect(line.x1).toBeCloseTo(24)
  expect(line.x2).toBeCloseTo(0)
  expect(line.y1).toBeCloseTo(line.y2)
  expect(stops).toEqual([
    { color: 'rgba(255, 119, 77, 0.5)', offset: '0%' },
    { color: 'red', offset: '80%' },
  ])
})
