/** Those with VAT are for companies alone, and on paper. */
export const invoiceTypes = { plain: 1, vat: 2 } as const
/** By e-mail, or posted. */
export const invoiceModes = { electronic: 1, paper: 2 } as const
export const invoiceTitleTypes = { person: 1, company: 2 } as const
export const titleReviews = { waiting: 0, approved: 1, refused: 2 } as const
