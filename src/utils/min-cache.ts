import { storage } from '@/kit/storage'

interface CacheEntry {
  data: unknown
  /** Seconds; 0 never ends. */
  timeout: number
  createTime: number
}

function readStorage(): Map<string, unknown> {
  const entries = new Map<string, unknown>()
  for (const key of storage.keys()) {
    try {
      entries.set(key, storage.get(key))
    } catch (error) {
      console.error('min-cache load', key, error) // written by somebody else
    }
  }
  return entries
}

/** What is kept, by its key: one list, in `src/api/cache-entries.ts`. */
export interface CacheEntries {}

/** What survives a restart. Reads come from memory; only `has` asks whether an entry has outlived its time. */
export class MinCache<Entries extends object = Record<string, any>> {
  private entries?: Map<string, unknown>

  constructor(private readonly life = 1200) {}

  /** Read at the first use: a phone may have to restore its storage before. */
  private get memory() {
    return (this.entries ??= readStorage())
  }

  /** Answers with nothing when the storage refuses, and then keeps the old value. */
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

  /** Everything, by its key. */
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
