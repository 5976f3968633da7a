/** Types of invoices. Invoices with VAT are for companies only, and on paper only. */
export const invoiceTypes = { plain: 1, vat: 2 } as const
/** Forms of invoices. Electronic ones are sent by e-mail, those on paper by post. */
export const invoiceModes = { electronic: 1, paper: 2 } as const
export const invoiceTitleTypes = { person: 1, company: 2 } as const
export const invoiceTitleApprovals = { waiting: 0, approved: 1, refused: 2 } as const
