/*
 * Checks that the menu picks its sort order by the options' content, not by their position.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import communityGrouponMenu from './communityGrouponMenu.vue'

test('goods are sorted as the menu says, even if the service lists another sort order first', async () => {
  const options = [
    { text: '价格从低到高', value: '13' },
    { text: '综合', value: '10' },
  ]
  const menu = mount(communityGrouponMenu, { props: { options, searchType: { model: 1, type: 0 } } })
  const [sorting, sales] = menu.findAll('.menu-item')
  // The click on sales comes first, so the sorting has to be chosen anew.
  await sales.trigger('click')
  await sorting.trigger('click')
  expect(sorting.text()).toBe('综合')
  // Takes the last event, since the click before may have sent one too.
  expect(menu.emitted('getActiveData')?.at(-1)).toEqual([{ type: 0, sortType: '10' }])
})
