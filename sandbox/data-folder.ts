import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const defaultFolder = join(dirname(fileURLToPath(import.meta.url)), '.data')

/**
 * Folder for all data that must outlive a restart of the sandbox. Empty in unit tests, or if `SANDBOX_DATA` is empty:
 * nothing is saved then.
 */
const folder = process.env.VITEST ? '' : (process.env.SANDBOX_DATA ?? defaultFolder)
export const hasDataFolder = !!folder

export function readFromDataFolder(name: string): Buffer | undefined {
  try {
    return folder ? readFileSync(join(folder, name)) : undefined
  } catch {
    return undefined
  }
}

export function saveToDataFolder(name: string, content: string | Uint8Array) {
  if (!folder) return
  const file = join(folder, name)
  mkdirSync(dirname(file), { recursive: true })
  // Writes a new file first and then renames it. If the server is stopped while it writes, the old file is still whole.
  writeFileSync(`${file}.new`, content, { mode: 0o600 })
  renameSync(`${file}.new`, file)
}
