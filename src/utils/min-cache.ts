import { storage } from '@/kit/storage'

interface CacheEntry {
  data: unknown
  /** Lifetime of the cache entry in seconds. With 0, the entry never expires. */
  timeout: number
  createTime: number
}

function readStorage(): Map<string, unknown> {
  const entries = new Map<string, unknown>()
  for (const key of storage.keys()) {
    try {
      entries.set(key, storage.get(key))
    } catch (error) {
      console.error('min-cache load', key, error) // the entry comes from other code, and isn't written as JSON
    }
  }
  return entries
}

/** Types of the cache's entries, by their keys. They are listed in `src/api/cache-entries.ts`. */
export interface CacheEntries {}

/**
 * Cache that is kept when the app restarts. `get` also returns expired entries: only `has` checks whether an entry has
 * expired.
 */
export class MinCache<Entries extends object = Record<string, any>> {
  private entries?: Map<string, unknown>

  constructor(private readonly life = 1200) {}

  /**
   * Reads the phone's storage only when an entry is first needed, since a phone may have to restore the storage before.
   */
  private get memory() {
    return (this.entries ??= readStorage())
  }

  /**
   * Stores an entry. If that fails, such as for data that can't be written as JSON, the old value stays, and the result
   * is `undefined`.
   */
  set<Key extends keyof Entries & string>(
    key: Key,
    data: Entries[Key],
    timeout = this.life,
  ): Map<string, unknown> | undefined {
    const entry: CacheEntry = { data, timeout, createTime: Date.now() }
    try {
      storage.set(key, entry)
      return this.memory.set(key, entry)
    } catch (error) {
      console.error('min-cache set', key, error)
    }
  }

  get<Key extends keyof Entries & string>(key: Key): Entries[Key] | undefined {
    return (this.memory.get(key) as { data?: Entries[Key] } | null | undefined)?.data
  }

  /** Returns all entries, by their keys. */
  all(): Record<string, any> {
    return Object.fromEntries(
      [...this.memory].map(([key, entry]) => [key, (entry as Partial<CacheEntry> | null)?.data]),
    )
  }

  delete(key: keyof Entries & string): boolean {
    try {
      storage.remove(key)
      return this.memory.delete(key)
    } catch (error) {
      console.error('min-cache delete', key, error)
      return false
    }
  }

  /** Whether there is an entry that hasn't expired. After this call, `get` doesn't return an expired entry either. */
  has(key: keyof Entries & string): boolean {
    const entry = this.memory.get(key) as CacheEntry | undefined
    if (!entry) return false
    const age = (Date.now() - entry.createTime) / 1000
    if (!entry.timeout || !(age > entry.timeout)) return true
    this.memory.delete(key)
    if (key.startsWith('_')) storage.remove(key)
    return false
  }

  clear(): boolean {
    try {
      storage.clear()
      this.memory.clear()
      return true
    } catch (error) {
      console.error('min-cache clear', error)
      return false
    }
  }
}

export const minCache = new MinCache<CacheEntries>()
