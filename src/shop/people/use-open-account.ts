import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

/** Opens a member's page. Who has closed their account has none: without an id it would be the shopper's own. */
export function useOpenAccount() {
  const router = useRouter()
  return (id?: Id | null) => void (id && router.push({ name: 'MyCommunityAccount', params: { id } }))
}
