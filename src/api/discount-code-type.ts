/** Codes with a rebate, which `tips` explains, and others. */
export const discountCodeTypes = { rebate: 1, share: 2 } as const
/** A code of any other subtype takes off an amount. */
export const discountCodeSubTypes = { rate: 4202 } as const
