/*
 * Checks that an account page opens only for a usable id.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import { useOpenAccount } from './use-open-account'

test('a closed account, which has no id, opens no page', () => {
  const push = vi.spyOn(router, 'push').mockResolvedValue(undefined as never)
  let open!: ReturnType<typeof useOpenAccount>
  // Mounting runs `setup` at once, so `open` is set before the loop calls it.
  mount({ setup: () => ((open = useOpenAccount()), () => null) })
  // 0 is falsy and counts as no id, so only 7 reaches the router.
  for (const id of [undefined, null, 0, 7]) open(id)
  expect(push).toHaveBeenCalledExactlyOnceWith({ name: 'MyCommunityAccount', params: { id: 7 } })
})
