/*
 * Checks which options SkuSpecMatrix offers after some choices. Each character in the test strings
 * is one option code, so a string lists either a group or a variant. Two tests use handwritten
 * results; the last compares with a brute-force search.
 */
import { expect, test } from 'vitest'
import { SkuSpecMatrix } from './spec-matrix'

const createMatrix = (groups: string[], skus: string[]) =>
  new SkuSpecMatrix(
    groups.map((codes) => ({ title: '', list: [...codes] })),
    skus.map((codes) => ({ specs: [...codes] })),
  )
const offeredCodes = (matrixOfSkus: SkuSpecMatrix, ...chosen: string[]) =>
  matrixOfSkus.getSpecscOptions(chosen).join('')

test('only options that lead to an existing variant can be chosen', () => {
  const shirts = createMatrix(['RGB', 'SML', 'xy'], ['RSx', 'RMy', 'GMx', 'GLy'])
  expect(offeredCodes(shirts)).toBe('RGSMLxy')
  // G stays, since a choice doesn't restrict its own group; no variant has B.
  expect(offeredCodes(shirts, 'R', '', '')).toBe('RGSMxy')
  expect(offeredCodes(shirts, '', 'M')).toBe('RGSMLxy')
  expect(offeredCodes(shirts, 'R', 'M', '')).toBe('RGSMy')
  // M is missing although RMy has it with R and GMx with x: no single variant has all three.
  expect(offeredCodes(shirts, 'R', '', 'x')).toBe('RGSxy')
  expect(offeredCodes(shirts, 'G', 'M', 'x')).toBe('GMx')
})

test('the right options can be chosen with duplicate variants, a single group, or no variants', () => {
  expect(offeredCodes(createMatrix(['RB', 'SM'], ['RS', 'RS', 'BM']), 'R', '')).toBe('RBS')
  expect(offeredCodes(createMatrix(['RGB'], ['R', 'G']), 'R')).toBe('RG')
  expect(offeredCodes(createMatrix(['RG', 'S'], []))).toBe('')
  expect(offeredCodes(createMatrix(['RG', 'S'], []), 'R')).toBe('')
})

test('with 500 variants of 1000 combinations, exactly the options that lead to a variant can be chosen', () => {
  const groups = ['abcdefghij', 'ABCDEFGHIJ', '0123456789']
  const all = [...groups[0]].flatMap((a) => [...groups[1]].flatMap((b) => [...groups[2]].map((c) => a + b + c)))
  // 7919 and 1000 share no factor, so the 1000 indexes give 1000 different remainders, of which
  // exactly 500 are below 500.
  const skus = all.filter((_, index) => (index * 7919) % 1000 < 500)
  const large = createMatrix(groups, skus)
  const canLeadToSku = (chosen: string[]) =>
    skus.some((sku) => chosen.every((code, index) => !code || sku[index] === code))
  for (const first of ['', ...groups[0]])
    for (const second of ['', ...groups[1]]) {
      if (!canLeadToSku([first, second])) continue
      // Each code replaces the choice in its own group, while the choices in other groups stay.
      const expected = groups.flatMap((codes, group) =>
        [...codes].filter((code) =>
          canLeadToSku([first, second, ''].map((chosen, index) => (index === group ? code : chosen))),
        ),
      )
      expect(large.getSpecscOptions([first, second, ''])).toEqual(expected)
    }
})
