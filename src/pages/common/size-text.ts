const cut = (size: number) => Math.trunc(size * 100) / 100

/** Returns a file's size as text. Sizes are rounded down, so that a file just below 1 MB never shows "1024 KB". */
export function sizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`
  if (bytes < 1024 ** 2) return `${cut(bytes / 1024)} KB`
  return `${cut(bytes / 1024 ** 2)} M`
}
