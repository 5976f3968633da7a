import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

/**
 * Returns a function that opens a member's page. Members who have closed their account have no id, and nothing opens:
 * without an id, the page would show the shopper's own account.
 */
export function useOpenMemberPage() {
  const router = useRouter()
  return (id?: Id | null) => void (id && router.push({ name: 'MyCommunityAccount', params: { id } }))
}
