import { Capacitor, registerPlugin } from '@capacitor/core'
import type { Directory, FileInfo, FilesystemPlugin } from '@capacitor/filesystem'

const Filesystem = registerPlugin<FilesystemPlugin>('Filesystem')

const at = (path: string) => ({ path, directory: 'CACHE' as Directory })

/** The web view may remove a file while we look at it. */
const list = async (path: string): Promise<FileInfo[]> =>
  (await Filesystem.readdir(at(path)).catch(() => ({ files: [] }))).files

async function sizeOf(path: string): Promise<number> {
  const sizes = (await list(path)).map(({ name, type, size }) =>
    type === 'directory' ? sizeOf(`${path}/${name}`) : size,
  )
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/** A browser keeps its cache to itself: there, what this visit has loaded stands for it. */
const isPhone = () => Capacitor.isNativePlatform()

/** In bytes: pictures above all, which are fetched again when they are needed. */
export async function getAppCacheSize(): Promise<number> {
  if (isPhone()) return sizeOf('')
  const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return loaded.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0)
}

/** Nothing that the shopper has entered or chosen goes with it. */
export async function clearAppAllCache(): Promise<void> {
  if (!isPhone()) return performance.clearResourceTimings()
  const removals = (await list('')).map(({ name, type }) =>
    type === 'directory' ? Filesystem.rmdir({ ...at(name), recursive: true }) : Filesystem.deleteFile(at(name)),
  )
  await Promise.allSettled(removals)
}
