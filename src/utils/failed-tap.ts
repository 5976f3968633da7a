import { router } from '@/kit/pages'
import { tellFailure } from './failures'
import { pause } from './pause'

/** Where a refusal leads who has tapped for what was refused. */
export const waysOn = new WeakMap<object, () => unknown>()

/** The service's code for what is no more: the page about it closes. */
export const goneCode = '050483'

/** The page can't go on, and closes when the shopper has read why, unless another has come to lie over it. */
export async function leaveAfter(refusal: object, duration?: number): Promise<void> {
  const page = router.pages.at(-1)
  tellFailure(refusal, duration)
  await pause(2000)
  if (router.pages.length > 1 && router.pages.at(-1) === page) router.back()
}

/**
 * For what a tap has started. Who is refused something may see what has changed elsewhere meanwhile: the page asks anew for
 * what it shows.
 */
export function tellFailedTap(error: unknown): void {
  if ((error as { code?: unknown } | null)?.code === goneCode) return void leaveAfter(error as object)
  tellFailure(error)
  if (error instanceof Error) return
  router.pages.at(-1)?.tell('outdated')
  waysOn.get(error as object)?.()
}

/** What nobody has caught. If it comes of a tap, the shopper waits for it. The built app names their handlers by numbers. */
export function heedFault(error: unknown, _: unknown, place: string): void {
  if (/event handler$|#runtime-[56]$/.test(place)) tellFailedTap(error)
  else console.error('App', 'onError', error)
}
