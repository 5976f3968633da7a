import { isReloaded } from './is-reloaded'
import { router } from './pages'

/** An update takes the files of the version before away. On a dead line nobody can tell. */
export async function isOutdated(): Promise<boolean> {
  const answer = await fetch(import.meta.url, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  return answer?.status === 404
}

/**
 * For whoever begins with the files from before an update. It watches until `heedLostFiles` is here, whose own file may be
 * gone. Where a reload hasn't helped, another wouldn't either.
 */
export async function beginAnew(): Promise<void> {
  if (isReloaded() || !(await isOutdated())) return
  if (!router.pages.some(({ isFilled }) => isFilled.value)) location.reload()
}
