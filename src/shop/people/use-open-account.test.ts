import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import { useOpenAccount } from './use-open-account'

test('who has closed their account has no page, and least of all the shopper’s own', () => {
  const push = vi.spyOn(router, 'push').mockResolvedValue(undefined as never)
  let open!: ReturnType<typeof useOpenAccount>
  mount({ setup: () => ((open = useOpenAccount()), () => null) })
  for (const id of [undefined, null, 0, 7]) open(id)
  expect(push).toHaveBeenCalledExactlyOnceWith({ name: 'MyCommunityAccount', params: { id: 7 } })
})
