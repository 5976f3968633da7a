import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const defaultFolder = join(dirname(fileURLToPath(import.meta.url)), '.data')

/**
 * Path of the folder for data that outlive a restart of the sandbox. If it is "", as in unit tests or with an empty
 * `SANDBOX_DATA`, nothing is saved.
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
  // Writes a new file and then renames it, so that the old file stays whole if the server is stopped meanwhile.
  writeFileSync(`${file}.new`, content, { mode: 0o600 })
  renameSync(`${file}.new`, file)
}
