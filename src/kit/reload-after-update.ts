import { isReloaded } from './is-reloaded'
import { router } from './pages'

/**
 * Whether an update has removed this version's files from the server. Many servers send index.html in place of a
 * missing file, so the response must be JavaScript. Returns false if there is no response, or if the server itself
 * fails: the files may still exist.
 */
export async function hasUpdateRemovedFiles(): Promise<boolean> {
  const response = await fetch(import.meta.url, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  const isFound = response?.ok && response.headers.get('content-type')?.includes('javascript')
  return !!response && response.status < 500 && !isFound
}

async function reloadIfFilesRemoved() {
  if (
    isReloaded() ||
    !(await hasUpdateRemovedFiles()) ||
    router.pages.some(({ hasUnsavedInput }) => hasUnsavedInput.value)
  )
    return
  location.reload()
  await new Promise(() => {}) // never ends, or else the caller would go on and change the address that is being loaded
}

let attempt: Promise<void> | undefined
/**
 * Reloads the app if it can't start because an update has removed its files. Does nothing if the app was already
 * reloaded, since another reload wouldn't help, or if the shopper has typed something. Several files may be missing at
 * once, so calls at the same time share one check. Once the app has started, `handleMissingFiles` takes over. This
 * function must stay in the first script, since the update may also have removed the file of `handleMissingFiles`.
 */
export const reloadAfterUpdate = (): Promise<void> =>
  (attempt ??= reloadIfFilesRemoved().finally(() => (attempt = undefined)))
