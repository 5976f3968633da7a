/*
 * Opens the popup on a page that was handed a newly saved invoice title, and checks whether the
 * popup picks that title at once by emitting `click`.
 */
import { shallowMount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { invoiceTitleTypes, invoiceTypes } from '@/api/codes/invoice'
import { pageKey } from '@/kit/pages/hooks'
import { createPage } from '@/kit/pages/page'
import myInvoiceRisePopup from './myInvoiceRisePopup.vue'

const { plain, vat } = invoiceTypes
const { person, company } = invoiceTitleTypes

// Both the type and the title type have to match those of the invoice. The last row matches in
// both and is still not chosen, since a new title for a VAT invoice has to be approved before use.
test.each([
  [plain, company, plain, company, true],
  [plain, person, plain, company, false],
  [plain, company, vat, company, false],
  [vat, company, plain, company, false],
  [vat, company, vat, company, false],
])(
  'an invoice of type %d with title type %d uses a newly saved title of type %d and %d: %s',
  (invoiceType, invoiceTitleType, savedType, savedTitleType, isChosen) => {
    const invoiceTitle = { id: 1, invoiceType: savedType, invoiceTitleType: savedTitleType }
    const page = createPage({ name: 'OrderConfirm' } as never, {} as never, { invoiceTitle })
    const provide = { [pageKey as symbol]: page }
    const popup = shallowMount(myInvoiceRisePopup, { props: { invoiceType, invoiceTitleType }, global: { provide } })
    expect(popup.emitted('click')).toEqual(isChosen ? [[invoiceTitle]] : undefined)
  },
)
