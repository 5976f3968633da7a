import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { useRecord, type ShownRecord } from './use-record'

test.each([
  ['a service with nothing to say knows of none', { code: '0', data: {} }, undefined],
  ['what a page has put together is there, however little', { data: {} }, {}],
])('%s', async (_, reply, data) => {
  let record!: ShownRecord<object>
  mount({ setup: () => ((record = useRecord(async () => reply, { ask: 'once' })), () => null) })
  await vi.waitFor(() => expect(record.state).toBe('ready'))
  expect(record.data).toEqual(data)
})
