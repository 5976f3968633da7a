import { showPositionToast } from '@/hooks'
import { useRouter, type PageName, type Query } from '@/kit/pages'

/**
 * Opens pages from the tab "我的". If the shopper's position is unknown, a message asks to switch on the phone's
 * location.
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
