import { router } from '@/kit/pages'
import { tellFailure } from './failures'

/** Where a refusal leads who has tapped for what was refused. */
export const waysOn = new WeakMap<object, () => unknown>()

/**
 * For what a tap has started. Who is refused something may see what has changed elsewhere meanwhile: the page asks anew for
 * what it shows.
 */
export function tellFailedTap(error: unknown): void {
  tellFailure(error)
  if (error instanceof Error) return
  router.pages.at(-1)?.tell('refused')
  waysOn.get(error as object)?.()
}

/** What nobody has caught. If it comes of a tap, the shopper waits for it. The built app names their handlers by numbers. */
export function heedFault(error: unknown, _: unknown, place: string): void {
  if (/event handler$|#runtime-[56]$/.test(place)) tellFailedTap(error)
  else console.error('App', 'onError', error)
}
