/*
 * Checks that a button which is loading, disabled or at its end swallows a tap.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import mButton from './mButton.vue'

test.each([{ loading: true }, { disabled: true }, { end: true }])(
  'with %o a tap does nothing, not even to the card around the button',
  async (props) => {
    const onClick = vi.fn()
    const openCard = vi.fn()
    const card = mount({
      components: { mButton },
      setup: () => ({ props, onClick, openCard }),
      template: '<div @click="openCard"><mButton v-bind="props" @click.stop="onClick">领取</mButton></div>',
    })
    await card.get('button').trigger('click')
    expect(onClick).not.toHaveBeenCalled()
    // `.stop` acts only when the button's handler runs, so it can't be what keeps the card quiet.
    expect(openCard).not.toHaveBeenCalled()
  },
)
