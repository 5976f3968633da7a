import { clearCookies } from './cookies'
import { Capacitor } from './shell'

/** Entries of the platform layer itself: the app neither lists nor clears them. */
const ownPrefix = 'kit.'

/** Phones may empty a web view's storage when space is short, so a second copy lies beside it. */
async function keepCopy(key: string, value?: string) {
  if (!Capacitor.isNativePlatform()) return
  const { Preferences } = await import('@capacitor/preferences')
  await (value === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value }))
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
    void keepCopy(key, text)
  },
  remove(key: string): void {
    localStorage.removeItem(key)
    void keepCopy(key)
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
  if (localStorage.length) return
  const { Preferences } = await import('@capacitor/preferences')
  const { keys } = await Preferences.keys()
  const copies = await Promise.all(keys.map((key) => Preferences.get({ key })))
  copies.forEach(({ value }, at) => value !== null && localStorage.setItem(keys[at], value))
}
