import { router } from '@/kit/pages'
import { showError } from './failures'
import { pause } from './pause'

/**
 * Functions that `showTapError` calls after a refusal, such as one that opens the login for a guest. Their keys are the
 * server's responses.
 */
export const refusalHandlers = new WeakMap<object, () => unknown>()

/** The services' code for a record that no longer exists. The page about that record then closes. */
export const deletedRecordCode = '050483'

/**
 * Shows the server's message, and closes the page 2 seconds later, since the page can't go on. The page stays open if
 * another one has opened above it meanwhile.
 */
export async function showRefusalAndLeave(refusal: object, duration?: number): Promise<void> {
  const page = router.pages.at(-1)
  showError(refusal, duration)
  await pause(2000)
  if (router.pages.length > 1 && router.pages.at(-1) === page) router.back()
}

/**
 * Shows the error of an action that was started by a tap. If the server has refused the action, the record may have
 * changed elsewhere. The page then loads its data again.
 */
export function showTapError(error: unknown): void {
  if ((error as { code?: unknown } | null)?.code === deletedRecordCode) return void showRefusalAndLeave(error as object)
  showError(error)
  if (error instanceof Error) return
  router.pages.at(-1)?.emit('outdated')
  refusalHandlers.get(error as object)?.()
}

/**
 * Whether the code that has failed is an event handler. `errorSource` is Vue's name of that code. In the built app, it
 * ends in the number 5 or 6 for event handlers.
 */
export const isEventHandler = (errorSource: string) => /event handler$|#runtime-[56]$/.test(errorSource)

/**
 * Handles errors that no other code has caught. After a tap the shopper waits for a result, so errors of event handlers
 * are shown.
 */
export function handleComponentError(error: unknown, _: unknown, errorSource: string): void {
  if (isEventHandler(errorSource)) showTapError(error)
  else console.error('App', 'onError', error)
}
