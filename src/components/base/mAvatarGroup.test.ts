/*
 * Checks which avatars of a group are visible when the page supplies fewer or more members than
 * there is room for. The icons of the visible avatars, in order, tell members, "who" and "more"
 * apart.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import mAvatar from './mAvatar.vue'
import mAvatarGroup from './mAvatarGroup.vue'

// With room for 4 and a total of 10, "more" takes the last place, and "who" fills the one that 2
// members leave free.
test.each([
  { total: 10, num: 4, members: 2, shown: ['member', 'member', 'who', 'more'] },
  { total: 6, num: 4, members: 5, shown: ['member', 'member', 'member', 'more'] },
  { total: 4, num: 4, members: 4, shown: ['member', 'member', 'member', 'member'] },
  { total: 3, num: 3, members: 5, shown: ['member', 'member', 'member'] },
])('shows $num avatars if the page gives $members for a total of $total', async ({ total, num, members, shown }) => {
  const group = mount(
    {
      components: { mAvatar, mAvatarGroup },
      setup: () => ({ total, num, members }),
      template: '<mAvatarGroup :total :num><mAvatar v-for="n in members" :key="n" icon="member" /></mAvatarGroup>',
    },
    { attachTo: document.body },
  )
  await nextTick()
  const visible = group.findAllComponents(mAvatar).filter((avatar) => avatar.isVisible())
  expect(visible.map((avatar) => avatar.props('icon'))).toEqual(shown)
})
