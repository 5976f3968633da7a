import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const own = join(dirname(fileURLToPath(import.meta.url)), '.data')

/** What outlives a restart lies here. With SANDBOX_DATA empty, and in unit tests, nothing does. */
const folder = process.env.VITEST ? '' : (process.env.SANDBOX_DATA ?? own)
export const isKeeping = !!folder

export function readKept(name: string): Buffer | undefined {
  try {
    return folder ? readFileSync(join(folder, name)) : undefined
  } catch {
    return undefined
  }
}

export function keep(name: string, content: string | Uint8Array) {
  if (!folder) return
  const file = join(folder, name)
  mkdirSync(dirname(file), { recursive: true })
  // Renaming is all or nothing: a server that is ended while it writes leaves the old file.
  writeFileSync(`${file}.new`, content, { mode: 0o600 })
  renameSync(`${file}.new`, file)
}
