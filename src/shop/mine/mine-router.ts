import { showPositionToast } from '@/hooks'
import { useRouter, type PageName, type Query } from '@/kit/pages'

/** Opens what the cards of the mine tab lead to. Guests come to the login first. */
export function useMineRouter() {
  const router = useRouter()
  return {
    async open(name: PageName, params?: Query) {
      await showPositionToast()
      void router.push({ name, params })
    },
  }
}
