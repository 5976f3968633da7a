import { clearCookies } from './cookies'
import { Capacitor } from './shell'

/** Entries of the platform layer itself: the app neither lists nor clears them. */
const ownPrefix = 'kit.'

/** Where the second copies lie. The native half comes with the package @capacitor/preferences. */
const askCopies = <Answer>(method: string, options?: { key: string; value?: string }) =>
  Capacitor.nativePromise<Answer>('Preferences', method, options)

/** Phones may empty a web view's storage when space is short, so a second copy lies beside it. */
function keepCopy(key: string, value?: string) {
  if (Capacitor.isNativePlatform()) void askCopies(value === undefined ? 'remove' : 'set', { key, value })
}

export const storage = {
  get(key: string): unknown {
    const text = localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  },
  /** Throws when the phone has no room left. */
  set(key: string, value: unknown): void {
    const text = JSON.stringify(value ?? null)
    localStorage.setItem(key, text)
    keepCopy(key, text)
  },
  remove(key: string): void {
    localStorage.removeItem(key)
    keepCopy(key)
  },
  keys: (): string[] => Object.keys(localStorage).filter((key) => !key.startsWith(ownPrefix)),
  /** Nothing personal stays behind, the login's cookie neither. */
  clear(): void {
    for (const key of storage.keys()) storage.remove(key)
    clearCookies()
  },
}

/** Before anything reads the storage. An empty one is either new or was emptied by the phone. */
export async function restoreStorage(): Promise<void> {
  if (localStorage.length || !Capacitor.isNativePlatform()) return
  const { keys } = await askCopies<{ keys: string[] }>('keys')
  const copies = await Promise.all(keys.map((key) => askCopies<{ value: string | null }>('get', { key })))
  copies.forEach(({ value }, at) => value !== null && localStorage.setItem(keys[at], value))
}
