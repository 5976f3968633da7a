import { showPositionToast } from '@/hooks'
import { useRouter, type PageName, type Query } from '@/kit/pages'

/**
 * Returns a function that opens a page from the tab "我的". If the page needs a login, the router first sends guests to
 * the login. If the shopper's position is unknown, a message also asks them to switch on the phone's location.
 */
export function useMineRouter() {
  const router = useRouter()
  return {
    async open(name: PageName, params?: Query) {
      await showPositionToast()
      void router.push({ name, params })
    },
  }
}
