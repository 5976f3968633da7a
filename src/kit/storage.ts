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

/** What the phone has no room for is remembered until the app is closed: without a login nobody could go on. */
const homeless = new Map<string, string>()

function keep(key: string, text: string) {
  homeless.delete(key)
  try {
    localStorage.setItem(key, text)
  } catch (error) {
    console.error('storage', key, error)
    localStorage.removeItem(key) // what it was before must not come back with the next start
    homeless.set(key, text)
  }
}

export const storage = {
  get(key: string): unknown {
    const text = homeless.get(key) ?? localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  },
  set(key: string, value: unknown): void {
    const text = JSON.stringify(value ?? null)
    keep(key, text)
    keepCopy(key, text)
  },
  remove(key: string): void {
    homeless.delete(key)
    localStorage.removeItem(key)
    keepCopy(key)
  },
  keys: (): string[] => [...Object.keys(localStorage), ...homeless.keys()].filter((key) => !key.startsWith(ownPrefix)),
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
  copies.forEach(({ value }, at) => value !== null && keep(keys[at], value))
}
