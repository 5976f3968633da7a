/*
 * Checks that a member's page opens only for a usable id.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import { useOpenMemberPage } from './use-open-member-page'

test('a closed account, which has no id, opens no page', () => {
  const push = vi.spyOn(router, 'push').mockResolvedValue(undefined as never)
  let openMemberPage!: ReturnType<typeof useOpenMemberPage>
  // Mounting runs `setup` at once, so `openMemberPage` is set before the loop calls it.
  mount({ setup: () => ((openMemberPage = useOpenMemberPage()), () => null) })
  // 0 is falsy and counts as no id, so only 7 reaches the router.
  for (const id of [undefined, null, 0, 7]) openMemberPage(id)
  expect(push).toHaveBeenCalledExactlyOnceWith({ name: 'MyCommunityAccount', params: { id: 7 } })
})
