// What the oldest phones lack and the app uses. It runs within index.html, before all else.

URL.canParse ??= (url, base) => {
  try {
    return !!new URL(url, base)
  } catch {
    return false
  }
}

const copying = {
  toReversed<T>(this: T[]) {
    return [...this].reverse()
  },
  toSorted<T>(this: T[], compare?: (a: T, b: T) => number) {
    return [...this].sort(compare)
  },
  toSpliced<T>(this: T[], ...change: [number, number, ...T[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
}
for (const [name, value] of Object.entries(copying))
  if (!(name in Array.prototype)) Object.defineProperty(Array.prototype, name, { value })
