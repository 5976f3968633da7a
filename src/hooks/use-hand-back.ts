import { type PageName, usePage, useRouter } from '@/kit/pages'
import { events, type AppEvents } from '@/utils/events'

/**
 * Returns to the page that waits for what is entered on this one. After a reload nobody waits any more: that page opens
 * anew and is `given` the value under the event's name.
 */
export function useHandBack<Name extends 'uAvatarCropper' | 'updateNickname' | 'SetSignature'>(
  name: Name,
  waitingPage: PageName,
) {
  const router = useRouter()
  const page = usePage()!
  return (value: AppEvents[Name]) => {
    if (!page.isTop.value) return // the shopper has left it at that
    if (!events.isHeard(name)) return void router.replace({ name: waitingPage, given: { [name]: value } })
    events.emit(name, value)
    router.back()
  }
}
