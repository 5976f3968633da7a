import { Capacitor, registerPlugin } from '@capacitor/core'
import type { Directory, FileInfo, FilesystemPlugin } from '@capacitor/filesystem'

const Filesystem = registerPlugin<FilesystemPlugin>('Filesystem')

const cacheLocationOf = (path: string) => ({ path, directory: 'CACHE' as Directory })

/** Lists a folder of the cache. Returns an empty list if the web view has removed the folder meanwhile. */
const listFolder = async (path: string): Promise<FileInfo[]> =>
  (await Filesystem.readdir(cacheLocationOf(path)).catch(() => ({ files: [] }))).files

async function folderSizeOf(path: string): Promise<number> {
  const sizes = (await listFolder(path)).map(({ name, type, size }) =>
    type === 'directory' ? folderSizeOf(`${path}/${name}`) : size,
  )
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/**
 * Whether the app runs on a phone, where it can read its cache. In a browser, the files that were loaded since the app
 * was opened count as the cache.
 */
const isPhone = () => Capacitor.isNativePlatform()

/** Returns the size of the cache in bytes. It mainly contains pictures, which load again when they are needed. */
export async function getAppCacheSize(): Promise<number> {
  if (isPhone()) return folderSizeOf('')
  const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return loaded.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0)
}

/**
 * Deletes the cached files on a phone, but nothing that the shopper has entered or chosen. In a browser, it deletes
 * nothing: `getAppCacheSize` just counts from 0 again.
 */
export async function clearAppAllCache(): Promise<void> {
  if (!isPhone()) return performance.clearResourceTimings()
  const removals = (await listFolder('')).map(({ name, type }) =>
    type === 'directory'
      ? Filesystem.rmdir({ ...cacheLocationOf(name), recursive: true })
      : Filesystem.deleteFile(cacheLocationOf(name)),
  )
  await Promise.allSettled(removals)
}
