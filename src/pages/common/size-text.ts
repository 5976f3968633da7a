const cut = (size: number) => Math.trunc(size * 100) / 100

/** Never rounds up, so that no size reads "1024 KB". */
export function sizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`
  if (bytes < 1024 ** 2) return `${cut(bytes / 1024)} KB`
  return `${cut(bytes / 1024 ** 2)} M`
}
