/*
 * Searches the source text of the components for literal picture names and looks each one up,
 * since `picture` returns `undefined` for an unknown name instead of throwing.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { picture } from './pictures'

test('every `picture(…)` in a component finds its picture', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.vue'))
  const names = files
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
    .filter((text) => /from '[^']*\/pictures'/.test(text))
    .flatMap((text) => Array.from(text.matchAll(/\bpicture\('([^']+)'\)/g), ([, name]) => name))
  // Without a match, the check below would pass on an empty list.
  expect(names).toContain('avatar')
  expect(names.filter((name) => !picture(name))).toEqual([])
})
