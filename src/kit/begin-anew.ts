import { isReloaded } from './is-reloaded'
import { router } from './pages'

/**
 * An update takes the files of the version before away; many hosts answer with index.html in their place. On a dead line, or
 * while the host itself fails, nobody can tell.
 */
export async function isOutdated(): Promise<boolean> {
  const answer = await fetch(import.meta.url, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  const isHere = answer?.ok && answer.headers.get('content-type')?.includes('javascript')
  return !!answer && answer.status < 500 && !isHere
}

async function reloadIfOutdated() {
  if (isReloaded() || !(await isOutdated()) || router.pages.some(({ isFilled }) => isFilled.value)) return
  location.reload()
  await new Promise(() => {}) // whoever waits for it would change the address that is loaded
}

let attempt: Promise<void> | undefined
/**
 * For whoever begins with the files from before an update, of which many are missed at once. It watches until
 * `heedLostFiles` is here, whose own file may be gone. Where a reload hasn't helped, another wouldn't either.
 */
export const beginAnew = (): Promise<void> => (attempt ??= reloadIfOutdated().finally(() => (attempt = undefined)))
