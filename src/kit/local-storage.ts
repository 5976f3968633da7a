/** Keeps its entries as fields of its own, as the browser's storage does. */
class Memory {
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

// A browser that takes no cookies refuses its storage too, with an error at the first touch. The app then remembers
// until it is closed.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    void window[name].length
  } catch {
    Object.defineProperty(window, name, { value: new Memory() })
  }
}
