import { isReloaded } from './is-reloaded'
import { router } from './pages'

/**
 * Whether an update has removed this version's files from the server. Servers send 404, 410 or 403 for a missing file,
 * or index.html in its place. Any other response proves nothing, such as a gateway's 429 after too many requests.
 */
export async function hasUpdateRemovedFiles(): Promise<boolean> {
  const signal = AbortSignal.timeout(10_000)
  const response = await fetch(import.meta.url, { method: 'HEAD', cache: 'no-store', signal }).catch(() => undefined)
  if (response?.ok) return !response.headers.get('content-type')?.includes('javascript')
  return [403, 404, 410].includes(response?.status ?? 0)
}

async function reloadIfFilesRemoved() {
  if (
    isReloaded() ||
    !(await hasUpdateRemovedFiles()) ||
    router.pages.some(({ hasUnsavedInput }) => hasUnsavedInput.value)
  )
    return
  location.reload()
  await new Promise(() => {}) // this promise never resolves, or else the caller would go on and change the address that is being loaded
}

let attempt: Promise<void> | undefined
/**
 * Reloads the app if it can't start because an update has removed its files. Does nothing if the app was already
 * reloaded, or if the shopper has typed something. This function must stay in the first script, since the update may
 * also have removed the file of `handleMissingFiles`, which takes over once the app has started.
 */
export const reloadAfterUpdate = (): Promise<void> =>
  (attempt ??= reloadIfFilesRemoved().finally(() => (attempt = undefined)))
