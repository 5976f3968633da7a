import { expect, test } from 'vitest'
import { SkuSpecMatrix } from './spec-matrix'

const matrix = (groups: string[], skus: string[]) =>
  new SkuSpecMatrix(
    groups.map((codes) => ({ title: '', list: [...codes] })),
    skus.map((codes) => ({ specs: [...codes] })),
  )
const offered = (of: SkuSpecMatrix, ...chosen: string[]) => of.getSpecscOptions(chosen).join('')

test('only options that lead to an existing variant can be chosen', () => {
  const shirts = matrix(['RGB', 'SML', 'xy'], ['RSx', 'RMy', 'GMx', 'GLy'])
  expect(offered(shirts)).toBe('RGSMLxy')
  expect(offered(shirts, 'R', '', '')).toBe('RGSMxy')
  expect(offered(shirts, '', 'M')).toBe('RGSMLxy')
  expect(offered(shirts, 'R', 'M', '')).toBe('RGSMy')
  expect(offered(shirts, 'R', '', 'x')).toBe('RGSxy')
  expect(offered(shirts, 'G', 'M', 'x')).toBe('GMx')
})

test('the right options can be chosen with duplicate variants, a single group, or no variants', () => {
  expect(offered(matrix(['RB', 'SM'], ['RS', 'RS', 'BM']), 'R', '')).toBe('RBS')
  expect(offered(matrix(['RGB'], ['R', 'G']), 'R')).toBe('RG')
  expect(offered(matrix(['RG', 'S'], []))).toBe('')
  expect(offered(matrix(['RG', 'S'], []), 'R')).toBe('')
})

test('with 500 variants of 1000 combinations, exactly the options that lead to a variant can be chosen', () => {
  const groups = ['abcdefghij', 'ABCDEFGHIJ', '0123456789']
  const all = [...groups[0]].flatMap((a) => [...groups[1]].flatMap((b) => [...groups[2]].map((c) => a + b + c)))
  const skus = all.filter((_, index) => (index * 7919) % 1000 < 500)
  const large = matrix(groups, skus)
  const fits = (chosen: string[]) => skus.some((sku) => chosen.every((code, index) => !code || sku[index] === code))
  for (const first of ['', ...groups[0]])
    for (const second of ['', ...groups[1]]) {
      if (!fits([first, second])) continue
      const expected = groups.flatMap((codes, group) =>
        [...codes].filter((code) =>
          fits([first, second, ''].map((chosen, index) => (index === group ? code : chosen))),
        ),
      )
      expect(large.getSpecscOptions([first, second, ''])).toEqual(expected)
    }
})
