/*
 * Mounts a small page whose buttons use `v-busy`, and checks which of its parts are inert as
 * buttons become busy, idle or removed.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { isBeingSent, vBusy } from './busy-button'

it('a busy button locks its form until it is idle or removed, but a button in a row locks nothing', async () => {
  const busy = ref(new Set<string>())
  const page = mount({
    directives: { busy: vBusy },
    setup: () => ({ busy }),
    template: `<div class="container__content">
      <div><nav class="navbar" /><input></div><div id="closed" inert /><ul><li><button id="row" v-busy="busy.has('row')" /></li></ul>
      <footer><button id="draft" v-busy="busy.has('draft')" /><button v-if="!busy.has('gone')" v-busy="busy.has('send')" /></footer>
    </div>`,
  })
  const form = page.element as Element
  // Replaces the whole set, so a button that isn't named becomes idle. The directive acts after
  // rendering, hence the wait.
  async function lockedAfter(...names: string[]) {
    busy.value = new Set(names)
    await page.vm.$nextTick()
    return [...form.querySelectorAll<HTMLElement>('*')]
      .filter((part) => part.inert)
      .map((part) => part.id || part.tagName)
  }
  expect(await lockedAfter('row')).toEqual(['closed'])
  expect(isBeingSent(form)).toBe(false)
  // The box around the title bar can't be locked as a whole, so its input is locked alone.
  expect(await lockedAfter('send')).toEqual(['INPUT', 'closed', 'UL', 'draft'])
  expect(await lockedAfter('send', 'draft')).toEqual(['INPUT', 'closed', 'UL'])
  expect(isBeingSent(form)).toBe(true)
  // Here the busy button itself is removed. "closed" was inert from the start and must stay so.
  expect(await lockedAfter('gone')).toEqual(['closed'])
  expect(isBeingSent(form)).toBe(false)
})
