// Functions that the app uses and the oldest supported phones lack. This file runs within index.html, before all other
// scripts.

URL.canParse ??= (url, base) => {
  try {
    return !!new URL(url, base)
  } catch {
    return false
  }
}

const arrayMethods = {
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
for (const [name, value] of Object.entries(arrayMethods))
  if (!(name in Array.prototype)) Object.defineProperty(Array.prototype, name, { value })
