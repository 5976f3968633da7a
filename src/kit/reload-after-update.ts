import { isReloaded } from './is-reloaded'
import { router } from './pages'

/**
 * Whether an update has removed this version's files from the server. Servers send 404, 410 or 403 for a missing file,
 * or index.html in its place. Any other response, or none, doesn't prove that the files are missing. For example, a
 * gateway sends 429 if there are too many requests, and a reload would then replace the app by the gateway's page.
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
 * reloaded, since another reload wouldn't help, or if the shopper has typed something. Once the app has started,
 * `handleMissingFiles` takes over. This function must stay in the first script, since the update may also have removed
 * the file of `handleMissingFiles`.
 */
export const reloadAfterUpdate = (): Promise<void> =>
  (attempt ??= reloadIfFilesRemoved().finally(() => (attempt = undefined)))
