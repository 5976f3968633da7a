const truncateToHundredths = (size: number) => Math.trunc(size * 100) / 100

/**
 * Returns a number of bytes as text, such as the size of the cache. Sizes are rounded down, so that 1 byte less than 1
 * MB never shows as "1024 KB".
 */
export function formatByteSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`
  if (bytes < 1024 ** 2) return `${truncateToHundredths(bytes / 1024)} KB`
  return `${truncateToHundredths(bytes / 1024 ** 2)} M`
}
