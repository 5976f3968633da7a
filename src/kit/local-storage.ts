/**
 * Replaces the browser's storage if that is blocked. As in the browser's storage, each entry is a field of the object,
 * so that `Object.keys` lists the entries.
 */
class MemoryStorage {
  [key: string]: unknown
  getItem(key: string) {
    return Object.hasOwn(this, key) ? this[key] : null
  }
  setItem(key: string, text: string) {
    this[key] = text
  }
  removeItem(key: string) {
    delete this[key]
  }
  get length() {
    return Object.keys(this).length
  }
}

// Browsers that block cookies also block their storage: the first access throws an error. The app then keeps its
// entries in memory until it is closed.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    void window[name].length
  } catch {
    Object.defineProperty(window, name, { value: new MemoryStorage() })
  }
}
