/*
 * Mounts the invoice form with several sets of offered codes and checks the three values that it
 * emits as `val` on mounting, before any input.
 */
import { shallowMount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { pageKey } from '@/kit/pages/hooks'
import { createPage } from '@/kit/pages/page'
import InvoiceForm from './InvoiceForm.vue'

const codeOptions = (...codes: (number | string)[]) => codes.map((code) => ({ code }))

// Codes may arrive as strings, but numbers are expected. Type 2 alone starts with mode 2 and title
// type 2, though 1 is listed first in both. Empty lists give 1 for all three.
test.each([
  [codeOptions(1, 2), codeOptions(1, 2), codeOptions(1, 2), [1, 1, 1]],
  [codeOptions('1'), codeOptions('2'), codeOptions('2'), [1, 2, 2]],
  [codeOptions(2), codeOptions(1, 2), codeOptions(1, 2), [2, 2, 2]],
  [[], [], [], [1, 1, 1]],
])(
  'with the types %j, the modes %j and the title types %j, the invoice form starts with %j',
  (invoiceTypeList, invoiceModeList, invoiceTitleTypeList, startValues) => {
    const page = createPage({ name: 'OrderConfirm' } as never, {} as never)
    const props = { invoiceTypeList, invoiceModeList, invoiceTitleTypeList, isCheckout: true }
    const form = shallowMount(InvoiceForm, { props, global: { provide: { [pageKey as symbol]: page } } })
    const [[{ invoiceType, invoiceMode, invoiceTitleType }]] = form.emitted<[Record<string, number>]>('val')!
    expect([invoiceType, invoiceMode, invoiceTitleType]).toEqual(startValues)
  },
)
