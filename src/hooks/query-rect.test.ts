/*
 * Mounts components with one and with several roots between foreign siblings of the same class,
 * and checks that `queryRect` stays within the component it is given.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, h } from 'vue'
import { expect, test } from 'vitest'
import { queryRect } from './query-rect'

const renderTab = (id: string) => h('b', { class: 'tab', id })
const OneRoot = defineComponent(() => () => renderTab('inner'))
const SeveralRoots = defineComponent(() => () => [renderTab('first'), h('p', renderTab('second')), h(OneRoot)])

test('finds elements only within the given component, even if it has several root elements', async () => {
  const page = mount(() => [renderTab('before'), h(SeveralRoots), renderTab('after')])
  const several = page.findComponent(SeveralRoots).vm
  const one = page.findComponent(OneRoot).vm
  const ids = (await queryRect('.tab', several, true)).map(({ id }) => id)
  // `first` is itself a root, `second` lies inside one, and `inner` is the root of a nested
  // component, so both `matches` and `querySelectorAll` are needed.
  expect(ids).toEqual(['first', 'second', 'inner'])
  expect(await queryRect('.tab', one)).toMatchObject({ id: 'inner' })
  expect(await queryRect('.missing', one)).toBeNull()
})
