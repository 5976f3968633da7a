import { mount } from '@vue/test-utils'
import { h, type Component } from 'vue'
import { expect, test } from 'vitest'
import mCell from './mCell.vue'
import mCellGroup from './mCellGroup.vue'

/** A simpler type for mCell, since the compiler sometimes fails on the full type in a call of `h`. */
const cell = mCell as object as Component

test('a cell looks as its group says, unless it says otherwise', () => {
  const group = mount(mCellGroup, {
    props: { size: 'sm', border: true },
    slots: { default: () => [h(cell, { title: 'a' }), h(cell, { title: 'b', size: 'md', border: false })] },
  })
  const [first, second] = group.findAll('.cell')
  expect(first.classes()).toEqual(expect.arrayContaining(['cell--sm', 'cell--border']))
  expect(second.classes()).toContain('cell--md')
  expect(second.classes()).not.toContain('cell--border')
  expect(mount(mCell).classes()).not.toContain('cell--border')
})
