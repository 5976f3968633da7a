/*
 * Mounts a pickup station with and without a distance; the anchored pattern proves that an unknown
 * distance leaves only the name.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import myStationItem from './myStationItem.vue'

test.each([
  [350, /步行350m/],
  [undefined, /^锦绣苑$/],
])('a pickup station that is %s metres away shows the distance only if it is known', (distance, text) => {
  const station = mount(myStationItem as object, { props: { item: { orgName: '锦绣苑', distance } } })
  expect(station.text()).toMatch(text)
})
