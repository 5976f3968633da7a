/*
 * Mounts clocks in places that the walk through Vue's tree reaches in different ways, and checks
 * that a change waits for `resumeComponents`.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { pauseComponents, resumeComponents } from './pause-components'

test('a hidden page renders nothing, in its lists neither, and catches up when it returns', async () => {
  const seconds = ref(1)
  const Clock = { setup: () => ({ seconds }), template: '<i>{{ seconds }}</i>' }
  const page = mount({
    components: { Clock },
    template:
      '<main><Clock /><ul><li v-for="row in 2" :key="row"><Clock /></li></ul><p><Clock v-if="true" /></p></main>',
  })
  pauseComponents(page.vm.$)
  seconds.value = 2
  await nextTick()
  // One clock stands alone, two in the list, one behind `v-if`: four times the old 1.
  expect(page.text()).toBe('1111')
  resumeComponents(page.vm.$)
  await nextTick()
  expect(page.text()).toBe('2222')
})
