import { onScopeDispose } from 'vue'
import { events, type AppEvents } from '@/utils/events'

/** Listens to an app-wide event for as long as the component lives. */
export function useEventBus<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
): void {
  onScopeDispose(events.on(name, handler))
}
