import { router } from '@/kit/pages'
import { events, type AppEvents } from '@/utils/events'

/**
 * Returns to the page that waits for what was entered here. After a reload nobody waits any more: that page opens
 * anew and is `given` the value under the event's name.
 */
export function handBack<Name extends 'uAvatarCropper' | 'updateNickname' | 'SetSignature'>(
  name: Name,
  value: AppEvents[Name],
  page: string,
): void {
  if (!events.isHeard(name)) return void router.replace({ name: page, given: { [name]: value } })
  events.emit(name, value)
  router.back()
}
