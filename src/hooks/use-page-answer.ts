import { onShow, router as pageStack, usePage, useRouter, type Target } from '@/kit/pages'
import type { AppEvents } from '@/utils/events'
import { useEventBus } from './use-event-bus'

/** Opens a page where something is chosen. Of all who listen, only the one that has asked takes the answer. */
export function usePageAnswer<Name extends 'selectAddress' | 'selectSelfExtract' | 'selfLifting'>(
  name: Name,
  take: (answer: AppEvents[Name]) => unknown,
) {
  const page = usePage()
  const router = useRouter()
  let isAwaited = false
  useEventBus(name, (answer) => {
    if (isAwaited && pageStack.pages.at(-2) === page) void take(answer)
  })
  onShow(() => (isAwaited = false))
  return (target: Target) => {
    isAwaited = true
    void router.push(target)
  }
}
