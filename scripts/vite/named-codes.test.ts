/*
 * Runs the plugin's handler on one-line sources, without a Vite build; the expected 0 comes from
 * the real tables that `named-codes` reads from `src/api/` when imported.
 */
import { expect, test } from 'vitest'
import { namedCodes } from './named-codes'

const { handler } = namedCodes().transform as { handler: (code: string, file: string) => string }

test.each([
  ['/src/pages/a.vue', 'import { b, genders } from "@/api/member"; b(genders.male)', 'b(0)'],
  ['/src/api/size.ts', 'import { genders } from "./member"; b(genders.male)', 'b(0)'],
  ['/src/pages/a.ts', 'import { genders } from "./texts"; b(genders.male)', 'b(genders.male)'],
  ['/src/pages/a.ts', 'b((genders) => genders.male)', 'b((genders) => genders.male)'],
])('replaces a code by its value only if the file imports it from src/api/: %s, %s', (file, code, built) => {
  // The handler leaves the import statement in place, so only the part after the last `; ` is
  // compared.
  expect(handler(code, file).split('; ').at(-1)).toBe(built)
})
