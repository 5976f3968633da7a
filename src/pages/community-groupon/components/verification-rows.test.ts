/*
 * Checks that 40 lines are drawn once each, by a slot that draws nothing and only notes the ids.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import VerificationRows from './VerificationRows.vue'

test('a line that comes draws none of the others anew', async () => {
  const lines = Array.from({ length: 40 }, (_, id) => ({ id, businessId: 1, productPriceSale: 5, canVerifyNum: 1 }))
  const drawn: number[] = []
  const slots = { default: ({ line }: { line: { id: number } }) => void drawn.push(line.id) }
  const rows = mount(VerificationRows as any, { props: { lines }, slots })
  // Waits, since the rows needn't all be there right after mounting.
  await vi.waitFor(() => expect(rows.findAll('.inset')).toHaveLength(40))
  // A row drawn twice would add its id a second time and fail here.
  expect(drawn).toEqual(lines.map(({ id }) => id))
})
