import { onScopeDispose } from 'vue'
import { events, type AppEvents } from '@/utils/events'

/** Listens to an app-wide event until the component is unmounted. */
export function useEventBus<Name extends keyof AppEvents>(
  name: Name,
  handler: (payload: AppEvents[Name]) => void,
): void {
  onScopeDispose(events.on(name, handler))
}
