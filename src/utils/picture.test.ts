/*
 * Checks the line breaks of posters without real drawing: a fake canvas context measures the text
 * and records each line that is drawn.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PosterCanvas, type PosterText } from './picture'

afterEach(() => vi.restoreAllMocks())

test.each<[string, Partial<PosterText>, string[]]>([
  ['fits', { text: '明前绿茶' }, ['明前绿茶']],
  ['just fits', { text: '明前绿茶礼盒装', line: { num: 2 } }, ['明前绿茶', '礼盒装']],
  ['is too long', { text: '明前绿茶礼盒装买一送一', line: { num: 2 } }, ['明前绿茶', '礼盒装…']],
  ['is too long for its only line', { text: '明前绿茶礼盒装', line: { num: 1 } }, ['明前绿…']],
  ['may be as long as it likes', { text: '明前绿茶礼盒装买一送一' }, ['明前绿茶', '礼盒装买', '一送一']],
])('a poster breaks a text that %s into the right lines', async (_, item, lines) => {
  const drawn: string[] = []
  const known: Record<string, unknown> = {
    // Each character is 10 wide, so four fit into the width of 40. A shortened line keeps three,
    // since "…" needs room too.
    measureText: (text: string) => ({ width: text.length * 10 }),
    fillText: (text: string) => drawn.push(text),
  }
  // Other methods of the context do nothing, so the poster's code can call them freely.
  const context = new Proxy(known, { get: (_, name: string) => known[name] ?? (() => {}) })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  await new PosterCanvas({ width: 100, height: 100 }).createdSharePoster(() => [
    { type: 'text', text: '', w: 40, ...item },
  ])
  expect(drawn).toEqual(lines)
})
