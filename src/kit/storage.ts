// Storage for everything that is kept between visits, such as the login. A phone may empty the storage of its web view,
// so each entry has a copy in a second storage.
import { clearCookies } from './cookies'
import { Capacitor } from './shell'

/** Prefix of the entries that belong to `src/kit/` itself. The rest of the app neither lists nor clears them. */
const ownPrefix = 'kit.'

/**
 * Calls the phone's second storage, which holds a copy of each entry. Its native half comes with the package
 * `@capacitor/preferences`.
 */
const callCopyStorage = <Answer>(method: string, options?: { key: string; value?: string }) =>
  Capacitor.nativePromise<Answer>('Preferences', method, options)

/** Copies an entry to the phone's second storage, or removes the copy if there is no `value`. */
function updateNativeCopy(key: string, value?: string) {
  if (Capacitor.isNativePlatform()) void callCopyStorage(value === undefined ? 'remove' : 'set', { key, value })
}

/**
 * Entries that didn't fit into the phone's storage. They are kept in memory until the app is closed, since the shopper
 * couldn't go on without some of them, such as the login.
 */
const memoryEntries = new Map<string, string>()

function saveEntry(key: string, text: string) {
  memoryEntries.delete(key)
  try {
    localStorage.setItem(key, text)
  } catch (error) {
    console.error('storage', key, error)
    localStorage.removeItem(key) // the old value must not return at the next start
    memoryEntries.set(key, text)
  }
}

export const storage = {
  get(key: string): unknown {
    const text = memoryEntries.get(key) ?? localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  },
  set(key: string, value: unknown): void {
    const text = JSON.stringify(value ?? null)
    saveEntry(key, text)
    updateNativeCopy(key, text)
  },
  remove(key: string): void {
    memoryEntries.delete(key)
    localStorage.removeItem(key)
    updateNativeCopy(key)
  },
  keys: (): string[] =>
    [...Object.keys(localStorage), ...memoryEntries.keys()].filter((key) => !key.startsWith(ownPrefix)),
  /**
   * Removes all cookies, and all entries except those of `src/kit/`. This clears everything personal, such as the
   * login.
   */
  clear(): void {
    for (const key of storage.keys()) storage.remove(key)
    clearCookies()
  },
}

/**
 * Restores the storage from its copies if it is empty. An empty storage is either new, or the phone has emptied it.
 * Must end before anything else reads the storage.
 */
export async function restoreStorage(): Promise<void> {
  if (localStorage.length || !Capacitor.isNativePlatform()) return
  const { keys } = await callCopyStorage<{ keys: string[] }>('keys')
  const copies = await Promise.all(keys.map((key) => callCopyStorage<{ value: string | null }>('get', { key })))
  copies.forEach(({ value }, index) => value !== null && saveEntry(keys[index], value))
}
